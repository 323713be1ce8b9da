/*
 * Describes the editors of special data as constant designs and registers a factory for each under
 * its property type code. Most differ only in their design and share LevelDialog, while some have
 * a dialog class of their own. The page functions are called through a design and pick the page
 * for one kind of block. No dialog is built at registration; that happens when a factory is called
 * with a parent.
 */
#include "levelcomposer/editors/SpecialEditors.h"

#include "levelcomposer/editors/curves/ObjectAnimationsDialog.h"
#include "levelcomposer/editors/effect/ObjectEffectDialog.h"
#include "levelcomposer/editors/isomap/ObjectIsomapDialog.h"
#include "levelcomposer/editors/sales/ObjectSalesmanagerDialog.h"
#include "levelcomposer/editors/sales/ObjectSalesmanagerGroupPageWidget.h"
#include "levelcomposer/editors/stat/ObjectStatTreeWidget.h"
#include "levelcomposer/editors/tasks/ObjectTaskorganizerPageWidget.h"
#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "project/model/special/ObjectSalesmanager.h"

namespace tessarine::level {
namespace {

using Design = LevelDialog::Design;
using Buttons = LevelDialog::Buttons;
using Tools = LevelDialog::Tools;

// Gives a page for each kind and never null. The ordinary page keeps the default of one level and
// shows inner blocks as groups in its browser, while the design's two levels still count for the
// buttons.
BlockPage* salesPage(const EditorPage::Binding& binding, const QString& kind) {
    if (kind == kUsersGroupKind)
        return new ObjectSalesmanagerGroupPageWidget(binding);
    return new LevelPage(binding, kind, {.showsGroups = true});
}

// Null leaves the kind to the ordinary page, made with the options of the design.
BlockPage* statPage(const EditorPage::Binding& binding, const QString& kind) {
    return kind == kStatEventKind ? new ObjectStatTreeWidget(binding) : nullptr;
}

BlockPage* taskPage(const EditorPage::Binding& binding, const QString& kind) {
    return new ObjectTaskorganizerPageWidget(binding, kind);
}

constexpr Design kEconomics{
    .frame = {"ObjectEconomicsDialog", Message::EconomicsSetup, {860, 500}, "economics"},
    .page = {.levels = 2, .draggable = true},
    .tools = Tools::WithCurrentText,
};
// Has the same object name as kEconomics, so the settings name is what keeps the remembered places
// of the two apart.
constexpr Design kActiveZone{
    .frame = {"ObjectEconomicsDialog", Message::ActivezoneSetup, {860, 500}, "activezone"},
    .page = {.levels = 2, .draggable = true},
    .buttons = Buttons::Reactions,
    .tools = Tools::WithCurrentText,
};
// Names no settings name, so the place is remembered under the object name.
constexpr Design kSalesManager{
    .frame = {"ObjectSalesmanagerDialog", Message::SalesmanagerSetup, {860, 500}},
    .page = {.levels = 2},
    .pageFactory = salesPage,
};
constexpr Design kStatistics{
    .frame = {"ObjectStatDialog", Message::StatSetup, {860, 500}},
    .page = {.reachesAllScreens = true},
    .buttons = Buttons::Icons,
    .tools = Tools::None,
    .pageFactory = statPage,
};
constexpr Design kSplitManager{
    .frame = {"ObjectSplitManagerDialog", Message::SplitmanagerSetup, {1000, 500}},
    .page = {.levels = 3},
};
// Four levels are as many as chooseAgain() makes passes to restore a selection; a deeper design
// would need kDeepestLevel raised with it.
constexpr Design kEffect{
    .frame = {"ObjectEffectDialog", Message::EffectSetup, {1144, 500}},
    .page = {.levels = 4},
};
// The empty settings name means that the place is not remembered.
constexpr Design kBuilder{
    .frame = {"ObjectBuildDialog", Message::BuilderSetup, {1000, 500}, ""},
    .page = {.levels = 3},
};
constexpr Design kPets{
    .frame = {"ObjectPetsDialog", Message::PetmanagerSetup, {430, 500}},
    .page = {.showsGroups = true},
    .buttons = Buttons::Icons,
    .tools = Tools::None,
};
// The pages come from taskPage(), which is not given these options, so `levels` matters here for
// the buttons alone.
constexpr Design kTaskOrganizer{
    .frame = {"ObjectTaskorganizerDialog", Message::TaskorganizerSetup, {1024, 768}},
    .page = {.levels = 2},
    .buttons = Buttons::NumberedAddOnly,
    .tools = Tools::WithCurrentText,
    .pageFactory = taskPage,
};

// The lambda copies the services and the design, so the factory does not depend on the lifetime of
// what was passed in.
template <typename Dialog, typename... Arguments>
ObjectEditorDialogs::Factory factoryOf(const EditorServices& services, const Arguments&... arguments) {
    return [=](QWidget* parent) { return new Dialog(services, arguments..., parent); };
}

} // namespace

void registerSpecialEditors(ObjectEditorDialogs& editors, const EditorServices& services) {
    using enum PropertyTypeCode;
    editors.registerEditor(EconomicsEditor, factoryOf<LevelDialog>(services, kEconomics));
    editors.registerEditor(ActiveZoneEditor, factoryOf<LevelDialog>(services, kActiveZone));
    editors.registerEditor(SalesmanagerEditor, factoryOf<ObjectSalesmanagerDialog>(services, kSalesManager));
    editors.registerEditor(EventsEditor, factoryOf<LevelDialog>(services, kStatistics));
    editors.registerEditor(SplitEditor, factoryOf<LevelDialog>(services, kSplitManager));
    editors.registerEditor(EffectEditor, factoryOf<ObjectEffectDialog>(services, kEffect));
    editors.registerEditor(BuilderEditor, factoryOf<LevelDialog>(services, kBuilder));
    editors.registerEditor(PetEditor, factoryOf<LevelDialog>(services, kPets));
    editors.registerEditor(TaskOrganizerEditor, factoryOf<LevelDialog>(services, kTaskOrganizer));
    // The last two take no design: the pack is empty, and the constructor gets just the services
    // and the parent.
    editors.registerEditor(AnimationsEditor, factoryOf<ObjectAnimationsDialog>(services));
    editors.registerEditor(IsomapEditor, factoryOf<ObjectIsomapDialog>(services));
}

} // namespace tessarine::level
