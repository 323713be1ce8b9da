/*
 * Turns one table of commands into the QActions of the main window, then places and enables them.
 * The constructor makes an action from each row of kActions and files it in m_actions under its
 * Act; addTo and popUp fetch it from there, so a menu, the tool bar and a context menu share one
 * object with one text and one enabled state. updateActionStates walks the same table and checks
 * each row's Needs against a WindowState that the caller passes in and that is not kept.
 * Act::Separator has no row: it has a meaning in the id lists of addTo and popUp alone.
 */
#include "assetcomposer/app/Actions.h"

#include "common/ui/Icons.h"

#include <QAbstractScrollArea>
#include <QCoreApplication>
#include <QMenu>

namespace tessarine::assets {

namespace {

/// When an action is enabled.
enum class Needs {
    // Holds in any state, even with no project open.
    Nothing,
    /// Its context menu decides.
    ItsMenu,
    // Any open project will do, a read-only one as well.
    Project,
    // An open project in any mode but ReadOnly.
    WritableProject,
    // Stricter than WritableProject: the mode has to be Normal itself, so a mode that is neither
    // Normal nor ReadOnly would allow Save but not AddRootBase.
    NormalMode,
    // NormalMode and hasFolder together.
    Folder,
    // Folder, narrowed to the states in which atBase is set.
    BaseAsFolder,
    Selection,
    CutItems,
    // Asks for a shown image but, unlike Folder and Selection, not for Normal mode.
    WritableImage,
    LevelComposerProject,
};

// A row of kActions. The last two members have defaults, so a row can end after its icon. The icon
// may be empty but not null, as the constructor reads its first character.
struct ActionEntry {
    Act id;
    Needs needs;
    // Becomes the QObject name, by which findChild and style sheets can reach the action.
    const char* name;
    const char* text;
    const char* icon;
    const char* toolTip = "";
    const char* keys = "";
};

using enum Needs;

// clang-format off
constexpr ActionEntry kActions[] = {
    {Act::NewProject, Nothing, "actionNew_Project", "New Project...", "new", "Create New Project", "Ctrl+N"},
    {Act::OpenProject, Nothing, "actionOpen_Project", "Open Project...", "open", "Open Existing Project", "Ctrl+O"},
    {Act::OpenExportedProject, Nothing, "actionOpenExportedProject", "Open exported project...", "open"},
    {Act::OpenLastExport, Nothing, "actionOpenLastExport", "Open Last Export...", "export-textures"},
    {Act::ProjectOptions, Project, "actionProject_Options", "Project Options", "settings"},
    {Act::CloseProject, Project, "actionCloseProject", "Close Project", "close"},
    {Act::Exit, Nothing, "actionExit", "Exit", "quit", "", "Ctrl+Q"},
    {Act::Save, WritableProject, "actionSave", "Save", "save", "", "Ctrl+S"},

    {Act::AddRootBase, NormalMode, "actionAdd_Root_Base", "Add Root Base...", "database", "Add root base to Project"},
    {Act::AddImages, Folder, "actionAdd_Images", "Add Images...", "image-add", "Add new image(s) to project"},
    {Act::AddImagesWithParams, Folder, "actionAddImagesWithParams", "Add Images with params", "image-add"},
    {Act::AddImagesFromFolder, Folder, "actionAdd_ImagesFromFolder", "Add from folder", "images-folder-add",
     "Add new image(s) to project from folder"},
    {Act::AddAnimation, Folder, "actionAdd_Animation", "Add Animation...", "animation-add",
     "Add new animation to project"},
    {Act::AddSounds, Folder, "actionAdd_Sounds", "Add Sounds...", "sound-add", "Add new sounds to project"},
    {Act::AddVideos, Folder, "actionAdd_Videos", "Add Videos...", "video-add", "Add new videos to project"},
    {Act::AddFonts, Folder, "actionAdd_Font", "Add Font", "font-add", "Add new ttf font to project"},
    {Act::Add3DModel, Folder, "actionAdd_3D_Model", "Add 3D Model", "model-add"},
    {Act::AddMagicParticles, Folder, "actionAdd_Magicparticles", "Add Magic particles", "particles-add",
     "Add new magic particles to project"},
    {Act::AddConfig, Folder, "actionAddConfig", "Add Config", "config-add"},
    {Act::ImportTilesConfig, NormalMode, "actionImport_Tiles_config", "Import Tiles config", "import"},
    {Act::CreateContainer, BaseAsFolder, "actionCreate_Container", "Create Container...", "container-add",
     "Create New Container"},
    {Act::CreateFolder, Folder, "actionCreate_Folder", "Create Folder...", "folder-add", "Create New Folder"},

    {Act::Delete, Selection, "actionDelete_Resource", "Delete Resource", "delete", "Delete Selected Resource", "Del"},
    {Act::Cut, Folder, "actionRemove", "Cut", "cut", "Moves Resources after paste", "Ctrl+X"},
    {Act::Paste, CutItems, "actionPaste", "Paste", "paste", "", "Ctrl+V"},
    {Act::ConvertDirToContainer, Folder, "actionConvert_Dir_to_Container", "Convert Dir to Container", "container"},
    {Act::ConvertDirToAnimation, Folder, "actionConvert_Dir_to_Animation", "Convert Dir to Animation", "animation"},
    {Act::ConvertContainerToDir, Folder, "actionConvert_Container_to_Dir", "Convert Container to Dir", "folder"},
    {Act::OpenDirectory, Project, "actionOpen_Directory", "Open Directory", "open"},
    {Act::ReplaceImage, WritableImage, "actionReplace_Image", "Заменить изображение...", "image",
     "заменить изображение"},
    {Act::UpdateImage, WritableImage, "actionUpdate_Image", "Update img", "refresh"},
    {Act::FindItem, Nothing, "actionFind_Item", "Find Item...", "find", "Find Item", "Ctrl+F"},

    {Act::AddFramesToOrder, ItsMenu, "actionAddFramesOrderList", "Добавить в список в прямом порядке", "down",
     "добавить в список в прямом порядке"},
    {Act::AddFramesToOrderReversed, ItsMenu, "actionAddFramesOrderListBack", "Добавить в список в обратном порядке",
     "up", "добавить в список в обратном порядке"},
    {Act::RemoveFramesFromOrder, ItsMenu, "actionRemoveFramesFromList", "Удалить выделенные фреймы из списка",
     "remove", "удалить выделенные фреймы из списка"},
    {Act::AddAnimFiles, ItsMenu, "actionAddAnimFiles", "Добавить файлы в анимацию", "add",
     "добавить файлы в анимацию"},
    {Act::ReplaceAnimFile, ItsMenu, "actionReplaceAnimFiles", "Заменить выделенный файл", "refresh",
     "заменить выделенный файл"},
    {Act::DeleteAnimFiles, ItsMenu, "actionDeleteAnimFiles", "Удалить выделенные файлы", "delete",
     "удалить выделенные файлы"},

    {Act::Options, Nothing, "actionOptions", "Options...", "settings", "Show Options Dialog"},
    {Act::AlwaysOnTop, Nothing, "actionAlways_on_Top", "Always on Top", ""},
    {Act::ShowLastExportTextures, WritableProject, "actionShowLastExportTextures", "Show last export textures",
     "export-textures"},
    {Act::ShapeEditor, WritableImage, "actionShow_Shape_Editor", "Show Shape Editor", "hit-shapes", "", "F4"},
    {Act::FullSourceImages, Nothing, "actionFullSourceImage", "Full Source Images", "", "Full Source Image"},
    {Act::CroppedImages, Nothing, "actionCropped_Image", "Cropped Images", "", "Cropped Image"},
    {Act::CentreImage, Nothing, "actionSource_Center", "Image Center to Center", "", "Source Center"},
    {Act::CentrePivot, Nothing, "actionImagePivotToCenter", "Image Pivot to Center", "", "Pivot"},

    {Act::CheckUsedResources, WritableProject, "actionCheckUsedResources", "Check resources use count", "checklist"},
    {Act::DeleteUnusedResources, NormalMode, "actionDeleteUnusedResources", "Delete unused resources", "delete"},
    {Act::CheckMasks, WritableProject, "actionCheck_and_update_img_masks", "Check and update img masks", "check"},
    {Act::UpdateMasks, WritableProject, "actionUpdate_img_masks", "Update img masks", "refresh"},
    {Act::UpdateModelFids, WritableProject, "actionUpdateFidsforModels", "update Fids for 3D Models", "model"},
    {Act::RemoveNotAdded, NormalMode, "actionRemove_not_added_resources", "Remove not added resources", "remove"},
    {Act::CropOldProject, NormalMode, "oldProjectCropAction", "Обрезать images компактнее в старом проекте", "crop",
     "обрезать images компактнее в старом проекте"},
    {Act::CheckResourcesExist, Project, "actionCheckResourcesExist", "Check if resources exist", "find"},
    {Act::MakeAllDynamic, WritableProject, "actionMakeAllImgsDynamic", "Make all imgs dynamic", "unlock"},
    {Act::MakeAllNotDynamic, WritableProject, "actionMakeAllImgsNotDynamic", "Make all imgs not dynamic", "lock"},
    {Act::ExportAtlases, LevelComposerProject, "actionExport_Atlasses", "Export Atlasses", "export"},
    {Act::Analyser, Project, "actionAnalyser", "Analyser", "analyser", "", "Ctrl+I"},

    {Act::Help, Nothing, "actionHelp", "Online help", "help"},
    {Act::About, Nothing, "actionAbout", "About", "about"},
};
// clang-format on

bool isMet(Needs needs, const WindowState& state) {
    // The mode alone proves nothing: a default WindowState has EditMode::Normal without any
    // project, so both flags ask for hasProject too.
    const bool writable = state.hasProject && state.mode != EditMode::ReadOnly;
    const bool normal = state.hasProject && state.mode == EditMode::Normal;
    // There is no default case, so a compiler can warn about a new Needs value that is not
    // handled. With a project in Normal mode, hasFolder set and atBase not, Folder gives true and
    // BaseAsFolder false.
    switch (needs) {
    case Nothing:
    case ItsMenu:
        break;
    case Project:
        return state.hasProject;
    case WritableProject:
        return writable;
    case NormalMode:
        return normal;
    case Folder:
        return normal && state.hasFolder;
    case BaseAsFolder:
        return normal && state.hasFolder && state.atBase;
    case Selection:
        return normal && state.hasSelection;
    case CutItems:
        return normal && state.hasCutItems;
    case WritableImage:
        return writable && state.imageShown;
    case LevelComposerProject:
        return writable && state.hasLevelComposerProject;
    }
    // Nothing and ItsMenu end up here.
    return true;
}

} // namespace

// Qt finds a translation by this context and the exact source text. Changing the context, or a
// text in the table, without the translation files loses the translation, and translate() then
// returns the source text.
QString translated(const char* text) {
    return QCoreApplication::translate("TAssetComposerClass", text);
}

// The window is the parent and deletes the actions, so m_actions holds plain pointers that are
// valid as long as the window lives.
Actions::Actions(QWidget& window) {
    for (const ActionEntry& entry : kActions) {
        // Each Act may have one row only: a second one would replace the pointer in the map, and
        // the first action would stay with the window, out of reach of bind and operator[].
        auto* action = m_actions[entry.id] = new QAction(translated(entry.text), &window);
        action->setObjectName(entry.name);
        action->setToolTip(translated(entry.toolTip));
        // Keys work throughout the window by default; MainForm narrows this for the actions it
        // adds to the tree.
        action->setShortcut(QKeySequence(entry.keys));
        // Rows with an empty icon name do not call icon() and get no icon.
        if (*entry.icon)
            action->setIcon(icon(entry.icon));
    }
    // These become toggles. Their triggered signal carries the new checked state, which a handler
    // given to bind can take as a bool; for the other actions it carries false.
    for (Act id : {Act::AlwaysOnTop, Act::ShowLastExportTextures, Act::FullSourceImages, Act::CroppedImages,
                   Act::CentreImage, Act::CentrePivot})
        m_actions[id]->setCheckable(true);
}

// An id without an action makes at() throw instead of adding a null action.
void Actions::addTo(QWidget& target, const std::vector<Act>& ids) const {
    for (Act id : ids) {
        // A widget lists an action once, and adding it again moves it to the end. One shared
        // separator would therefore show up just in the last place asked for, so each gets an
        // object of its own, which the target deletes.
        QAction* action = id == Act::Separator ? new QAction(&target) : m_actions.at(id);
        action->setSeparator(id == Act::Separator);
        target.addAction(action);
    }
}

// The menu is local and takes its separators with it when it closes, while the shared actions stay
// with the window. ItsMenu actions appear with the enabled state they had before the call, so that
// has to be set first.
void Actions::popUp(QWidget& over, QPoint point, const std::vector<Act>& ids) const {
    QMenu menu(over.window());
    addTo(menu, ids);
    // A scroll area gives the points of its context menu relative to its viewport.
    const auto* area = qobject_cast<QAbstractScrollArea*>(&over);
    // If the viewport begins 24 pixels below the top of the area, as under a header, mapping the
    // point (10, 5) by the area itself would open the menu 24 pixels too high.
    menu.exec((area ? area->viewport() : &over)->mapToGlobal(point));
}

// Has to be called again after each change of what WindowState describes, as nothing here watches
// for one. A disabled action ignores its shortcut as well: with a read-only project CloseProject
// is enabled, but Save is not, and Ctrl+S does nothing.
void Actions::updateActionStates(const WindowState& state) const {
    for (const ActionEntry& entry : kActions) {
        // isMet gives true for ItsMenu, so without this test each update would enable the frame
        // actions again, whatever their menu had decided.
        if (entry.needs != ItsMenu)
            m_actions.at(entry.id)->setEnabled(isMet(entry.needs, state));
    }
}

} // namespace tessarine::assets
