#pragma once

#include "levelcomposer/analysis/ui/FormTexts.h"
#include "project/model/scans/ReferenceReports.h"

#include <QCheckBox>
#include <QComboBox>

namespace tessarine::level {

/// A tab of the analyser that asks where a resource, a text or an object is used, and which of them are missing.
class IdLookupPage : public QWidget {
    Q_OBJECT

public:
    explicit IdLookupPage(UsageKind kind);

    [[nodiscard]] UsageKind kind() const { return m_kind; }
    [[nodiscard]] QString idText() const { return m_ids->currentText(); }
    [[nodiscard]] SharedScenes sharedScenes() const;
    /// The first becomes current; the others wait in the list.
    void setIds(const QList<int>& ids);

signals:
    void findClicked();
    void findInvalidClicked();

private:
    void find();

    FormTexts m_texts{*this, staticMetaObject.className()};
    UsageKind m_kind;
    QComboBox* m_ids;
    QCheckBox* m_showShared;
};

} // namespace tessarine::level
