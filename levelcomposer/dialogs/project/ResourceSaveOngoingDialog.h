#pragma once

#include <QDialog>

namespace tessarine::level {

class EditorDataTransfer;

/// Is accepted by itself when AssetComposer has finished saving, or has gone.
class ResourceSaveOngoingDialog : public QDialog {
    Q_OBJECT

public:
    ResourceSaveOngoingDialog(const EditorDataTransfer& link, QWidget* parent);
};

} // namespace tessarine::level
