#pragma once

#include "assetcomposer/app/MainForm.h"
#include "assetcomposer/app/PivotEdit.h"
#include "common/files/qt/FileStamp.h"

#include <QTimer>

#include <optional>

namespace tessarine::assets {

/// Shows the item that is selected in the tree in the viewer and in its panel, and runs the editing of its pivot.
class SelectionPresenter : public QObject {
    Q_OBJECT

public:
    SelectionPresenter(MainForm& form, ProjectSession& session);

    /// The item whose panel is in front, when it is a `T`; else null.
    template <typename T = TTreeItem>
    [[nodiscard]] T* shown() const {
        return dynamic_cast<T*>(m_shown);
    }

    /// Those whom an edit in the panel in front is for: the selection or, once the user has clicked it away, the item
    /// that is still shown.
    template <typename T>
    [[nodiscard]] std::vector<T*> edited() const {
        std::vector<T*> found;
        for (TTreeItem* item : m_edited) {
            if (auto* match = dynamic_cast<T*>(item))
                found.push_back(match);
        }
        return found;
    }

    /// Where new items go; null when no folder is chosen.
    [[nodiscard]] TResourcesDir* currentFolder() const { return m_currentFolder; }

    /// Whether the picture or the frames in front have been written since they were shown.
    [[nodiscard]] bool isOutdated() const;
    /// Whether the user has moved a pivot and neither saved nor given up the edit.
    [[nodiscard]] bool isMovingPivot() const { return m_pivotEdit && m_pivotEdit->hasChanges(); }
    /// Shows the selection anew, after its files or its content have changed.
    void refresh();
    /// The same for what another program has changed, which is no reason to end a pivot edit: LevelComposer may be
    /// waiting, and a question would keep it.
    void refreshUnlessEditing();
    /// Fills the panel again and leaves the viewer and a pivot edit alone.
    void refreshPanel();
    /// After a value was set: lets the panel show what the resource made of it, and which values are overrides.
    void refreshMarks();
    /// Ends a pivot edit, asking whether to keep it. Commands that change pivots or frames themselves begin with this.
    void settlePivotEdit();

signals:
    void changed();

private:
    void SelectionChanged();
    void present(TTreeItem& item);
    /// Above the properties stands a picture, or what is written in a font.
    void showView(bool ofFont);
    void showInViewer(TTreeItem& item);
    void showNothing();
    void forget(const TTreeItem& removed);
    void connectPivotBox(PivotBox& box);
    void toggleEditPivot(bool on);
    void keepWhatIsShown();
    /// Asks about what was typed beside an "Apply" button that nobody has pressed.
    void settleAwaitedButton();
    void dropPivotEdit();

    MainForm& m_form;
    Prompts& m_prompts;
    TTreeItem* m_shown = nullptr;
    std::vector<FileStamp> m_shownVersions;
    TreeItems m_edited;
    TResourcesDir* m_currentFolder = nullptr;
    std::optional<PivotEdit> m_pivotEdit;
    /// Refreshes once the command that is changing the tree has finished.
    QTimer m_laterRefresh;
};

} // namespace tessarine::assets
