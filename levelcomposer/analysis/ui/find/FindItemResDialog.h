#pragma once

#include "levelcomposer/analysis/ui/find/SearchPage.h"
#include "project/model/scans/ReferenceScans.h"

namespace tessarine::level {

/// Finds the objects that use a resource, or those that use a text.
class FindItemResDialog : public SearchPage {
    Q_OBJECT

public:
    FindItemResDialog(Project& project, UsageKind target);

    /// Gets ready for typing; an id of 0 or more is filled in.
    void setId(int id);

private:
    void findNext();

    FormTexts m_texts{*this, staticMetaObject.className()};
    UsageKind m_target;
    QLineEdit* m_field;
};

} // namespace tessarine::level
