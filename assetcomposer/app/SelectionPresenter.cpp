/*
 * Keeps the viewer, the property panels and the font preview in step with the tree's selection,
 * and settles unfinished input before its item goes out of view. Signals of the tree, the model
 * and the session lead to refresh, at once or through the timer m_laterRefresh, and refresh hands
 * a single item to present. m_shown is the item on show, m_edited follows the selection, and
 * m_pivotEdit exists while a pivot is edited in memory. Whoever replaces m_shown has to settle
 * that edit first, as showNothing drops it without a question.
 */
#include "assetcomposer/app/SelectionPresenter.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/resources/AtlasNodes.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TImageResource.h"

#include <QListWidget>

namespace tessarine::assets {

namespace {

/// Of an image's picture, an animation's frames or the pictures of a folder.
std::vector<FileStamp> versionsOf(const TTreeItem& item) {
    std::vector<FileStamp> versions;
    if (const auto* image = dynamic_cast<const TImageResource*>(&item))
        versions.push_back(fileStampOf(image->filePath()));
    if (const auto* animation = dynamic_cast<const TAnimationResource*>(&item)) {
        for (int index = 0; index < animation->frameCount(); ++index)
            versions.push_back(fileStampOf(animation->frame(index)->filePath()));
    }
    // Direct children count, but not those of subfolders. An image added or removed changes the
    // length of the list, so it shows up in a comparison as well.
    for (int row = 0; item.isFolder() && row < item.childCount(); ++row) {
        if (const auto* image = dynamic_cast<const TImageResource*>(item.child(row)))
            versions.push_back(fileStampOf(image->filePath()));
    }
    return versions;
}

} // namespace

SelectionPresenter::SelectionPresenter(MainForm& form, ProjectSession& session)
    : m_form(form), m_prompts(session.context().prompts) {
    // Starting a running timer restarts it, so a burst of requests ends in a single refresh.
    m_laterRefresh.setSingleShot(true);
    connect(&m_laterRefresh, &QTimer::timeout, this, &SelectionPresenter::refresh);
    connect(form.tree.selectionModel(), &QItemSelectionModel::selectionChanged, this,
            &SelectionPresenter::SelectionChanged);
    connect(&form.tree.projectModel(), &TProjectModel::aboutToRemoveItem, this,
            [this](const TTreeItem* item) { forget(*item); });
    // A rename or a move changes the paths that the panels have read.
    connect(form.tree.itemDelegate(), &QAbstractItemDelegate::closeEditor, &m_laterRefresh,
            qOverload<>(&QTimer::start));
    connect(&form.tree.projectModel(), &TProjectModel::dropSuccessful, &m_laterRefresh, qOverload<>(&QTimer::start));
    const auto settleAll = [this] {
        settlePivotEdit();
        settleAwaitedButton();
    };
    // Closing and dropping are announced beforehand, while the items that the edits belong to are
    // still in place.
    connect(&session, &ProjectSession::aboutToClose, this, settleAll);
    connect(&form.tree.projectModel(), &TProjectModel::aboutToDrop, this, settleAll);
    connect(&session, &ProjectSession::aboutToSave, this, &SelectionPresenter::keepWhatIsShown);
    // The answer is added with |= so that a yes from another receiver survives.
    connect(&session, &ProjectSession::unsavedWorkAsked, this,
            [this](bool* unsaved) { *unsaved |= isMovingPivot() || m_form.panels.awaitedButton(); });
    // The pointers to the old items are cleared before the model gets the new project, and
    // changed() comes last, when the form fits it.
    connect(&session, &ProjectSession::projectChanged, this, [this, &session] {
        m_currentFolder = nullptr;
        showNothing();
        m_form.tree.projectModel().setProject(session.project());
        m_form.tree.expand(m_form.tree.model()->index(0, 0));
        emit changed();
    });

    connectPivotBox(form.panels.image->pivotBox());
    connectPivotBox(form.panels.animation->pivotBox());
}

bool SelectionPresenter::isOutdated() const {
    return m_shown && versionsOf(*m_shown) != m_shownVersions;
}

// A pending timer is stopped, as this call does its work. The pivot edit is settled first, while
// m_shown is still the item it belongs to.
void SelectionPresenter::refresh() {
    m_laterRefresh.stop();
    settlePivotEdit();
    // Going from image A to B, or to an empty selection, settles a waiting button; showing A
    // again, or adding B to A, does not.
    const TreeItems items = m_form.tree.selectedItems();
    // What was typed for one image can go to several, once they are selected as well.
    if (items.size() < 2 && items.value(0) != m_shown)
        settleAwaitedButton();
    m_edited = items;
    if (items.size() == 1) {
        present(*items.first());
    } else if (items.isEmpty()) {
        showNothing();
        // A current but unselected image appears in the viewer alone: m_shown stays null and no
        // panel opens.
        if (TTreeItem* current = m_form.tree.currentTreeItem(); current && current->type() == ItemType::Image)
            showInViewer(*current);
    } else {
        // m_shown and its panel stay with the item presented last.
        m_form.viewer.Reset();
    }
    if (items.size() > 1) {
        m_form.panels.image->setSeveralSelected(true);
        m_form.panels.animation->setSeveralSelected(true);
    }
    emit changed();
}

// refresh would end a running pivot edit and might ask the user about it.
void SelectionPresenter::refreshUnlessEditing() {
    if (!m_pivotEdit)
        refresh();
}

void SelectionPresenter::refreshPanel() {
    if (m_shown)
        m_form.panels.showProperties(*m_shown);
}

void SelectionPresenter::refreshMarks() {
    // These have no overrides, and filling their panels would drop what the user has chosen or typed there.
    if (!shown<TAnimationResource>() && !shown<TFontResource>() && !shown<T3DModelResource>())
        refreshPanel();
    emit changed();
}

void SelectionPresenter::settlePivotEdit() {
    if (!m_pivotEdit)
        return;
    // Copied, as dropPivotEdit destroys the original. It is dropped before the question, so
    // whatever happens while the dialog is open finds no edit to settle a second time.
    const PivotEdit edit = *m_pivotEdit;
    dropPivotEdit();
    if (edit.hasChanges() && m_prompts.confirm("Asset Composer", tr("Pivot has been modified. Save changes?")))
        edit.keep();
    else
        edit.restoreItemPivots();
    refreshPanel();
}

// With image A on show, clearing the selection leaves A in view and makes m_edited hold just A.
void SelectionPresenter::SelectionChanged() {
    if (m_form.tree.projectModel().isChanging())
        return;
    // Without a selection, the item shown last stays on show.
    if (m_form.tree.selectionModel()->hasSelection()) {
        refresh();
    } else {
        settlePivotEdit();
        m_edited.clear();
        if (m_shown)
            m_edited << m_shown;
        emit changed();
    }
}

void SelectionPresenter::present(TTreeItem& item) {
    PropertyPanels& panels = m_form.panels;
    auto* animation = dynamic_cast<TAnimationResource*>(&item);
    m_shown = &item;
    // Taken before the viewer gets the item, so a file written in between counts as outdated later
    // instead of going unnoticed.
    m_shownVersions = versionsOf(item);
    m_currentFolder = item.enclosingFolder();
    m_form.viewer.Reset();
    m_form.viewer.player().setAnimation(animation);
    panels.sound->stopPlayback();
    panels.image->setSeveralSelected(false);
    panels.animation->setSeveralSelected(false);

    const bool hasPanel = panels.showProperties(item);
    m_form.panelDock.showIf(hasPanel);
    showView(item.type() == ItemType::Font);
    showInViewer(item);

    if (animation)
        panels.animation->frameList().setCurrentRow(0);
    else if (const auto* sound = shown<TSoundResource>())
        panels.sound->openFile(sound->filePath());
    else if (const auto* font = shown<TFontResource>())
        m_form.fontPreview.setHtml(panels.font->fontPreview(font->filePath()));
}

void SelectionPresenter::showView(bool ofFont) {
    QWidget& picture = m_form.scrollArea;
    QWidget& font = m_form.fontPreview;
    // In this order, or the window would grow to hold both.
    (ofFont ? picture : font).hide();
    (ofFont ? font : picture).show();
}

void SelectionPresenter::showInViewer(TTreeItem& item) {
    if (auto* resource = dynamic_cast<TBaseResource*>(&item))
        m_form.viewer.ShowResource(*resource);
    else if (auto* atlas = dynamic_cast<TResourcesAtlass*>(&item))
        m_form.viewer.ShowImage(&atlas->frame());
    else
        m_form.viewer.ShowDirectory(item);
}

// Asks nothing and restores no pivots: callers that want to save the user's input settle it
// beforehand. m_currentFolder is left to them too.
void SelectionPresenter::showNothing() {
    dropPivotEdit();
    if (ApplyButton* button = m_form.panels.awaitedButton())
        button->giveUp();
    m_shown = nullptr;
    m_edited.clear();
    m_form.viewer.Reset();
    m_form.viewer.player().setAnimation(nullptr);
    m_form.panels.sound->stopPlayback();
    m_form.panelDock.showIf(false);
    showView(false);
}

// Runs before the removal, while the items can still be asked where they are. If the shown item
// goes, showNothing also ends its pivot edit, whose frame pointers would otherwise dangle.
void SelectionPresenter::forget(const TTreeItem& removed) {
    if (m_currentFolder && m_currentFolder->isWithin(removed))
        m_currentFolder = nullptr;
    if (m_shown && m_shown->isWithin(removed))
        showNothing();
    m_edited.erase(std::remove_if(m_edited.begin(), m_edited.end(),
                                  [&](const TTreeItem* item) { return item->isWithin(removed); }),
                   m_edited.end());
    // The user's own deletions have settled it, so this is LevelComposer's and no reason to end the edit.
    if (m_pivotEdit)
        return;
    // The viewer lets go of its pictures now, but the tree is read again by the timer, after the
    // removal.
    m_form.viewer.Reset();
    m_laterRefresh.start();
}

void SelectionPresenter::connectPivotBox(PivotBox& box) {
    connect(&box, &PivotBox::EditPivotToggle, this, &SelectionPresenter::toggleEditPivot);
    connect(&m_form.viewer, &TImageViewer::pivotDragged, &box, &PivotBox::showPivot);
    connect(&box, &PivotBox::pivotEdited, this, [this](QPoint pivot) {
        auto* resource = shown<TBaseResource>();
        if (!resource)
            return;
        // The second argument is false during a pivot edit, where writing is left to
        // PivotEdit::keep.
        resource->setPivotX(pivot.x(), !m_pivotEdit);
        resource->setPivotY(pivot.y(), !m_pivotEdit);
        m_form.viewer.update();
    });
}

// Switching off keeps the pivots without asking, unlike settlePivotEdit. Switching on with nothing
// shown falls through to dropPivotEdit, which stops the boxes again.
void SelectionPresenter::toggleEditPivot(bool on) {
    if (auto* resource = shown<TBaseResource>(); resource && on) {
        m_pivotEdit.emplace(*resource);
        m_form.viewer.setEditPivot(true);
        return;
    }
    if (m_pivotEdit)
        m_pivotEdit->keep();
    dropPivotEdit();
    emit changed();
}

// A save includes unfinished input without a question. If a pivot at 10 is moved to 20, saved and
// moved to 30, discarding the edit later returns it to 20.
void SelectionPresenter::keepWhatIsShown() {
    if (isMovingPivot()) {
        m_pivotEdit->keep();
        // The user goes on editing, and can return to what is saved now.
        m_pivotEdit.emplace(*shown<TBaseResource>());
    }
    if (ApplyButton* button = m_form.panels.awaitedButton())
        button->click();
}

void SelectionPresenter::settleAwaitedButton() {
    ApplyButton* button = m_form.panels.awaitedButton();
    if (!button)
        return;
    if (!button->isEnabled())
        m_prompts.warn("Asset Composer", tr("What you typed was not applied, as the project is read-only now."));
    else if (m_prompts.confirm("Asset Composer", button->question()))
        return button->click();
    // Reached when the user declines and when the button is disabled; after a click the function
    // has already returned.
    button->giveUp();
}

// Ends the edit without deciding about the pivots, so callers keep or restore them where that
// matters.
void SelectionPresenter::dropPivotEdit() {
    m_pivotEdit.reset();
    m_form.viewer.setEditPivot(false);
    m_form.panels.image->pivotBox().stopPivotEdit();
    m_form.panels.animation->pivotBox().stopPivotEdit();
}

} // namespace tessarine::assets
