#pragma once

#include "assetcomposer/app/session/ProjectSession.h"
#include "assetcomposer/app/tree/QProjectTreeView.h"
#include "assetcomposer/base/commands/ItemFinder.h"
#include "common/ui/LastMatch.h"

#include <QButtonGroup>
#include <QDialog>
#include <QRegularExpressionValidator>

class QCheckBox;
class QLineEdit;
class QRadioButton;

namespace tessarine::assets {

/// The modeless dialog that steps through the items of a name, a file name or an id.
class FindItemDialog : public QDialog {
    Q_OBJECT

public:
    FindItemDialog(ProjectSession& session, QProjectTreeView& tree, QWidget* parent);

    /// Shows the dialog, ready for a new text.
    void prepare();
    /// Selects the item in the tree, or tells the user that there is none.
    bool goToMatch(const TFindParams& params);

private:
    void findButtonClicked();
    void updateValidator();

    ProjectSession& m_session;
    QProjectTreeView& m_tree;
    QLineEdit* m_text;
    QCheckBox* m_matchCase;
    QRadioButton* m_byId;
    QRadioButton* m_down;
    QRadioButton* m_fromCurrent;
    /// The ids of its buttons are the kinds of match.
    QButtonGroup m_match;
    LastMatch m_lastMatch;
    QRegularExpressionValidator m_digits{QRegularExpression("[0-9]+")};
};

} // namespace tessarine::assets
