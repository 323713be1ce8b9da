#pragma once

#include "common/ui/LastMatch.h"
#include "textcomposer/app/TTreeView.h"

#include <QCheckBox>
#include <QDialog>
#include <QGroupBox>
#include <QLineEdit>
#include <QRadioButton>

namespace tessarine::texts {

/// Searches the records by text, id or name, and stays open between searches.
class TFindItemDialog : public QDialog {
    Q_OBJECT

public:
    TFindItemDialog(TextsSession& session, TTreeView& tree);

    /// Shows the dialog with the last search ready to be typed over.
    void prepareFind();

private:
    /// Without the place where it starts.
    [[nodiscard]] FindRequest request() const;
    void findNext();
    void updateValidator();

    TextsSession& m_session;
    TTreeView& m_tree;
    QLineEdit* m_text = new QLineEdit(this);
    QCheckBox* m_matchCase = new QCheckBox(tr("Match case"), this);
    QCheckBox* m_wholeText = new QCheckBox(tr("Only the whole text"), this);
    QRadioButton* m_byId = new QRadioButton(tr("By id"));
    QRadioButton* m_byName = new QRadioButton(tr("By name"));
    QRadioButton* m_up = new QRadioButton(tr("up"));
    QRadioButton* m_fromCurrent = new QRadioButton(tr("from the current item"));
    QValidator* m_digits;
    LastMatch m_lastMatch;
};

} // namespace tessarine::texts
