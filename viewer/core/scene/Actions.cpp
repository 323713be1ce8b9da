/*
 * Carries out what a data element asks of the game: changing screens, leaving, reloading, buying,
 * downloading and opening links. Screen changes are just noted in engine.navigation, and reloads
 * go through reloadAfterStep(), while the others are passed to the host, the store or the download
 * service straight away. The functions for an object go through its element groups and mostly hand
 * single elements to the functions above.
 */
#include "viewer/core/scene/Actions.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/GScreen.h"

namespace tessarine::viewer {
namespace {

// Without the key the object id is kNoId.
StateTarget stateTarget(const GData& element, std::string_view objectKey, std::string_view stateKey) {
    return {element.getInt(objectKey, kNoId), element.getStr(stateKey)};
}

} // namespace

// "back" comes first, then a visited screen, then "scr". With "back", "scr" 7 and a previous
// screen 3 the game goes to 3; with no previous screen it goes to 7, unless "wscr" finds a visited
// one.
void requestScreen(Engine& engine, const GData& element) {
    Navigation& navigation = engine.navigation;
    const int previous = engine.options() ? engine.options()->getPrevScrId() : navigation.previousScreenId;
    int target = element.getInt("scr", kNoId);
    // Where the options know no screen before, this is the default one.
    if (target < 0 && element.getBool("back"))
        target = navigation.previousScreenId;
    // `target` is set as well, so that goesBack is updated below.
    if (element.getBool("back") && previous >= 0)
        target = navigation.nextScreenId = previous;
    else if (!checkVisited(engine, element, "wscr") && target >= 0)
        navigation.nextScreenId = target;
    if (target >= 0)
        navigation.goesBack = element.getBool("back");
    // Also true for a screen that was asked for earlier, whose delay is then replaced.
    if (navigation.nextScreenId >= 0)
        navigation.delay = element.getInt("delay");
}

void requestExitOrReload(Engine& engine, const GData& element) {
    if (element.getBool("exit"))
        engine.host.quit(0);
    if (!element.getBool("reload"))
        return;
    // The new layout knows only what is saved.
    if (GOptions* options = engine.options()) {
        // A screen asked for in the same action is taken out of the navigation and becomes the one
        // to open after the reload: with 5 asked for on screen 2, 5 is stored, else 2. This must
        // be set before reloadAfterStep(), which may save at once.
        const int asked = std::exchange(engine.navigation.nextScreenId, kNoId);
        options->setInt("reloadScrID", asked >= 0 ? asked : engine.navigation.currentScreenId);
    }
    reloadAfterStep(engine);
}

void tellAllInPlay(const Engine& engine, Broadcast message) {
    for (const int id : engine.navigation.screenIds) {
        if (auto* screen = engine.getObject<GScreen>(id))
            screen->sayToAll(message);
    }
}

// The entries are tried in order and the first match wins. It sets the next screen itself, so a
// caller must not overwrite that after true.
bool checkVisited(Engine& engine, const GData& element, std::string_view group) {
    for (const GDataPtr& entry : element.findGroup(group)) {
        const GObject* visited = engine.getObject(entry->getInt("was", kNoId));
        const int screenId = entry->getInt("scr", kNoId);
        // An update of the game may have dropped the screen.
        if (visited && visited->beginning().wasShown() && engine.getObject<GScreen>(screenId)) {
            engine.navigation.nextScreenId = screenId;
            return true;
        }
    }
    return false;
}

// False leaves the target untouched, so the caller can tell that the key did nothing.
bool actOnKey(GObject& sender, const GData& entry) {
    Engine& engine = sender.engine();
    GObject* target = engine.getObject(entry.getInt("obj", kNoId));
    const auto* screen = target ? target->getRoot().as<GScreen>() : nullptr;
    if (!screen || (!screen->isGlobal() && screen->id() != engine.navigation.currentScreenId))
        return false;
    target->ensureInit().state(entry.getStr("st"), &sender);
    return true;
}

// The store reports back through two targets, one for success and one for failure.
void buy(Engine& engine, const GData& element) {
    if (!element.has("buyID"))
        logMessage("\nGObject::buyInApp> no in-app id!!!\n");
    else if (IStore* store = engine.singletons.store)
        store->buy(element.getStr("buyID"), stateTarget(element, "objOk", "buyOk"),
                   stateTarget(element, "objErr", "buyErr"));
}

void download(Engine& engine, const GData& element) {
    auto* downloads = engine.services.find<IDownloads>();
    if (!downloads || !element.has("content"))
        return;
    downloads->request({element.getStr("content"), stateTarget(element, "objBeg", "stBeg"),
                        stateTarget(element, "objOk", "stOk"), stateTarget(element, "objErr", "stErr")});
    // Passed on even without "objPrg", as kNoId.
    downloads->setProgressObject(element.getInt("objPrg", kNoId));
}

void openUrl(GObject& object, std::string_view group) {
    const GDataGroup links = object.params().findGroup(group);
    if (links.empty())
        return;
    Engine& engine = object.engine();
    // A text of the game goes before a fixed link, so the address can differ by what getText()
    // gives.
    std::string url = engine.getText(links.back()->getInt("link_id", kNoId));
    if (url.empty()) {
        const std::string link = links.back()->getStr("link");
        // The link is first taken as the name of a player's value, and as the address itself if
        // there is none.
        url = engine.options() ? engine.options()->getPlayerStr(link, link) : link;
    }
    if (!url.empty())
        engine.host.openUrl(url);
}

void buyInApp(GObject& object) {
    for (const GDataPtr& element : object.params().findGroup("buy")) {
        // Elements without an id are skipped here, so buy() does not log them.
        if (element->has("buyID"))
            buy(object.engine(), *element);
    }
}

void downloadContent(GObject& object) {
    for (const GDataPtr& element : object.params().findGroup("content"))
        download(object.engine(), *element);
}

void sendMail(GObject& object) {
    for (const GDataPtr& mail : object.params().findGroup("mail")) {
        // The "@" of the address is put back after encoding, while one in the subject or body
        // stays "%40". Each element opens a mail of its own.
        object.engine().host.openUrl("mailto:" + strReplaceAll(urlEncode(mail->getStr("to")), "%40", "@") +
                                     "?subject=" + urlEncode(mail->getStr("subj")) +
                                     "&body=" + urlEncode(mail->getStr("body")));
    }
}

} // namespace tessarine::viewer
