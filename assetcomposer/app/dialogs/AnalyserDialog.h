#pragma once

#include "assetcomposer/app/session/ProjectSession.h"
#include "assetcomposer/app/tree/QProjectTreeView.h"
#include "common/environment/FileChooser.h"

#include <QDialog>
#include <QSettings>
#include <QStringListModel>

class QCheckBox;

namespace tessarine::assets {

/// The modeless window with the report on the project's resources.
class AnalyserDialog : public QDialog {
    Q_OBJECT

public:
    AnalyserDialog(ProjectSession& session, QProjectTreeView& tree, FileChooser& files, QWidget* parent);

    /// The last report stays for as long as the project is the same.
    void showForProject();

private:
    void linkToAll(QCheckBox& all);
    void recalc();
    void save();
    void goToLine(const QModelIndex& line);

    ProjectSession& m_session;
    QProjectTreeView& m_tree;
    FileChooser& m_files;
    QSettings m_store;
    QStringListModel m_lines;
    QString m_projectFolder;
    QCheckBox* m_objectTypes;
    QCheckBox* m_objects;
    QCheckBox* m_latin;
    QCheckBox* m_dynamic;
    QCheckBox* m_containerSize;
};

} // namespace tessarine::assets
