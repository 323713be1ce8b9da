/*
 * Wires the project-wide check, mask and dynamic-flag actions to their workers, and holds the two
 * commands that ask the user before they change anything. The two resource-usage actions go
 * through the link; the others go through the binding helpers of the base class, so they run only
 * with a project open. Those bound as project changes also have the selection refreshed
 * afterwards.
 */
#include "assetcomposer/app/commands/CheckCommands.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "common/environment/Questions.h"
#include "common/ui/WaitCursor.h"

namespace tessarine::assets {

CheckCommands::CheckCommands(const Workbench& bench, EditorDataTransfer& link) : CommandGroup(bench) {
    m_actions.bind(Act::CheckUsedResources, &link, [&link] { link.requestResourceUsage(false); });
    m_actions.bind(Act::DeleteUnusedResources, &link, [&link] { link.requestResourceUsage(true); });
    bindToProject(Act::CheckResourcesExist, checkResourcesExist);
    bindToProject(Act::RemoveNotAdded, removeNotAddedResources);
    bindProjectChange(Act::CheckMasks, checkAndUpdateMasks);
    bindProjectChange(Act::UpdateMasks, recreateMasks);
    bindProjectChange(Act::MakeAllDynamic, [this](TProject&) { makeAllImagesDynamic(true); });
    bindProjectChange(Act::MakeAllNotDynamic, [this](TProject&) { makeAllImagesDynamic(false); });
    bindProjectChange(Act::CropOldProject, [this](TProject& project) { cropOldProject(project); });
}

void CheckCommands::makeAllImagesDynamic(bool dynamic) {
    TResourcesDir* folder = m_selection.currentFolder();
    // With no current folder the test ends before the question, so the user is not asked about
    // nothing.
    if (!folder || !askToContinue(m_prompts, tr("All imgs in \"%1\" would turn %2.")
                                                 .arg(folder->name(), dynamic ? tr("dynamic") : tr("not dynamic"))))
        return;
    folder->setImagesDynamicRecursive(dynamic);
    folder->rootBase().autoSave();
}

void CheckCommands::cropOldProject(TProject& project) {
    if (!askToContinue(m_prompts, tr("This action will take a time.")))
        return;
    {
        // The inner block ends the wait cursor before the closing message comes up.
        const WaitCursor waiting;
        project.cropOldProjectImages();
    }
    m_form.tree.ShowItemInView(project.firstBase());
    m_prompts.warn({}, tr("Done..."));
}

} // namespace tessarine::assets
