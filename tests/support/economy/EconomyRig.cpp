/*
 * Writes a small game project around an economy, loads it and lets tests command its objects and
 * read back what they show, save and report. A scene is kept as pieces of XML, from which a new
 * layout is put together whenever the game is prepared. Each restart goes through the same
 * preparation, which registers the test's own classes and services again before the layout is
 * loaded. Whatever the online side is told ends as lines in one shared list, which outlives the
 * restarts.
 */
#include "tests/support/economy/EconomyRig.h"

#include "viewer/media/resources/GResTxt.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::test {

using namespace viewer;

namespace {

// Both must agree with the attributes that the table helper writes: 500 high with 10 rows makes
// cells of 50.
constexpr int kCellWidth = 100;
constexpr int kCellHeight = 50;

// Accepts whatever state it is given, remembers the name, counts the entries in "times" and
// applies the objects listed for that state.
class Window : public GObject {
public:
    static constexpr ClassInfo kClass{"Window", "window", TypeCode::Any};
    using GObject::GObject;

    /// A window can stand in for a class that the economy knows only by its number.
    const ClassInfo& classInfo() const override { return m_class; }
    std::string_view getStateName() const override { return m_stateName; }
    bool isState(std::string_view name) const override { return name == m_stateName; }

protected:
    int enterNamedState(std::string_view name, GObject*) override {
        m_stateName = name;
        setParamInt("times", getParamInt("times") + 1);
        // Entering "open" applies the parameter "on_open", so a scene can chain further objects to
        // a window.
        setStateObjects("on_" + m_stateName);
        return 0;
    }

private:
    // Read while the object is being constructed, so the base class must hold the parameters by
    // then. With code="7" the window reports the type code 7.
    ClassInfo m_class{kClass.name, kClass.tag, TypeCode{getParamInt("code")}};
    std::string m_stateName = getParamStr("state");
};

// Turns calls to the online interfaces into lines of text. The list is borrowed and must outlive
// the recorder.
class Recorder : public IGService, public IAnalytics, public IStatistics, public IGameCenter {
public:
    explicit Recorder(std::vector<std::string>& lines) : lines(lines) {}

    void logEvent(const std::string& name, const Parameters& parameters, EventTargets, bool) override {
        // The player's own events of its start.
        if (name.ends_with("_fix"))
            return;
        // An event "buy" with the parameters item=3 and price=5 becomes "buy item=3 price=5".
        lines.push_back(name);
        for (const auto& [key, value] : parameters)
            lines.back() += ' ' + key + '=' + value;
    }
    bool isEnabled() const override { return true; }
    void addSplitter(const std::string& name) override { lines.push_back("splitter " + name); }
    bool addInQueuePackets() override { return true; }
    void reportAchievement(const std::string& name, int percent) override {
        lines.push_back(formatText("achievement %s %d", name.c_str(), percent));
    }
    void reportScore(std::int64_t score) override { lines.push_back("score " + std::to_string(score)); }
    void advance(int) override {}

    std::vector<std::string>& lines;
    const std::shared_ptr<const void> life = std::make_shared<bool>();
};

// Takes the place of the notification service once loaded, and logs reminders as engine events.
class Reminders : public INotification {
public:
    static constexpr ClassInfo kClass{"Reminders", "reminders", TypeCode::Any};
    using INotification::INotification;

    void onLoaded() override { engine().singletons.notification = this; }
    void plan(const Reminder& reminder) override {
        engine().logEvent(formatText("remind %d in %d", reminder.messageRow, static_cast<int>(reminder.delaySeconds)));
    }
    void EraseNotification(const std::string& message, const std::string&) override {
        if (!message.empty())
            engine().logEvent("erase " + message);
    }
};

// Makes the text base as XML. Texts are inserted as they stand, so quotes, ampersands and angle
// brackets in them must already be escaped.
std::string textBase(std::map<int, std::string> texts) {
    std::string rows;
    // Texts given by the scene stay, because try_emplace fills just the rows that are missing.
    for (int row = 0; row < EconomyRig::kRows; ++row)
        texts.try_emplace(row, formatText("name%d|about%d", row, row));
    for (const auto& [row, text] : texts) {
        const std::string icon = row < EconomyRig::kRows ? formatText(R"(rid="%d" tps="1")", row) : "";
        rows += formatText(R"(<t iid="%d" %s><l n="en">)", row, icon.c_str());
        // The text "name3|about3" becomes two cells, number 0 with "name3" and number 1 with
        // "about3".
        for (int part = 0; const std::string_view each : strTok(text, "|"))
            rows += formatText(R"(<c n="%d" v="%s"/>)", part++, std::string(each).c_str());
        rows += "</l></t>";
    }
    return R"(<p iid="100"><ts>)" + rows + "</ts></p>";
}

} // namespace

// The text base and the project file are written once, here. Later preparations rewrite the layout
// alone.
EconomyRig::EconomyRig(Scene scene) : m_scene(std::move(scene)) {
    project.write("text.xml", textBase(m_scene.texts));
    project.write("project.ridova", R"(<project><settings uid="1000003"><resource path="" base_name="imgs"/>
        <string_resource path="" base_name="text"/></settings>
        <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts></project>)");
    prepare();
}

// Opens the project and loads the scene. The classes must be registered and the layout written
// before the scene settles, since the layout names the classes by their tags.
void EconomyRig::prepare() {
    openProject();
    for (int image = 1; image < kRows; ++image)
        media.addImage(image, 16, 16, {.px = 8, .py = 8, .frames = 4});
    engine().factory.Register<Window>();
    engine().factory.Register<Reminders>();
    // The list is not cleared, so after a restart new lines follow those of the former run.
    Recorder& recorder = engine().services.registerService<Recorder>(online);
    engine().singletons.gameCenter = {&recorder, recorder.life};
    project.write("layout.xml", layout());
    if (!settle())
        throw std::runtime_error("the scene does not load: " + log.errors);
}

// Stage 1000003 belongs to the main screen, 1000000 to the other and 999999 to the global one. The
// economy refers to the object 3 as its tasks, but none is made here: a scene that needs it must
// bring it.
std::string EconomyRig::layout() const {
    const std::string economy = R"(<obj id="1" type="economics" items="2" tasks="3" )" + m_scene.economy.attributes +
                                '>' + m_scene.economy.children + "</obj>";
    const std::string objects = R"(<obj id="4" type="options"/>)" + (m_scene.isGlobal ? "" : economy) +
                                R"(<obj id="2" type="eitems" economics="1" )" + m_scene.items.attributes + '>' +
                                m_scene.items.children + "</obj>" + m_scene.others;
    return R"(<layout><stages><stg id="1000003">)" + objects + R"(</stg><stg id="1000000">)" + m_scene.elsewhere +
           R"(</stg><stg id="999999">)" + (m_scene.isGlobal ? economy : "") + m_scene.global +
           R"(</stg></stages><screens><scr id="1000001" w="800" h="600"><stg id="1000003"/></scr>
               <scr id="1000002" w="800" h="600"><stg id="1000000"/></scr><scr id="999998" gl="1"><stg id="999999"/></scr>
               </screens></layout>)";
}

// The edits go into the options of the running game, before the next one is prepared. With 3600
// the new game starts an hour later by the clock.
void EconomyRig::restart(std::int64_t secondsLater, const std::map<std::string, std::string>& edits) {
    for (const auto& [key, text] : edits)
        options().setPlayerStr(key, text);
    clock.start += secondsLater;
    prepare();
}

void EconomyRig::update(Scene scene) {
    m_scene = std::move(scene);
    prepare();
}

// The save must come before the kill, as the next game starts from what was written.
void EconomyRig::restartAfterKill() {
    (void)options().save(nullptr, CloudSave::No, "before the kill");
    kill();
    restart();
}

void EconomyRig::revisit() {
    // Each screen settles before the next is asked for, so the other one is really entered and
    // left.
    for (const int screen : {kOtherScreenId, kScreenId}) {
        engine().navigation.nextScreenId = screen;
        frame(0);
        (void)settle();
    }
}

void EconomyRig::arrive() {
    constexpr int kUntilWindowsOpen = 400;
    frame(0);
    (void)settle();
    step(kUntilWindowsOpen);
}

void EconomyRig::command(int id, std::string_view state, std::optional<int> param) {
    if (param) {
        object(id).setParamInt("param", *param);
        object(id).init();
    }
    object(id).state(state);
}

// A text cell "Buy" followed by a crossed cell with image 5 and frame 1 of overlay 7 gives "Buy
// 5+7.1x".
std::string EconomyRig::cells(int tableId) {
    std::string all;
    for (const auto& cell : object<GTable>(tableId).grid().cells()) {
        all += all.empty() ? "" : " ";
        all += cell->kind == TableCell::Kind::Text ? cell->text.getText() : std::to_string(cell->image.res());
        if (cell->overlay.hasImage())
            all += formatText("+%d.%d", cell->overlay.res(), cell->overlay.frame());
        if (cell->mark == TableCell::kCrossed)
            all += 'x';
    }
    return all;
}

void EconomyRig::touch(int tableId, int cell) {
    frame(0);
    // Cell 3 is clicked at y = 3 * 50 + 25 + 2 = 177. This counts from the top of the screen, so
    // the table must begin there.
    click(object(tableId).x + kCellWidth / 2 + 2, static_cast<float>(cell * kCellHeight + kCellHeight / 2 + 2));
}

std::string EconomyRig::many(std::string_view type, std::initializer_list<int> ids) {
    std::string objects;
    for (const int id : ids)
        objects += formatText(R"(<obj id="%d" type="%s" x="-500"/>)", id, std::string(type).c_str());
    return objects;
}

std::string EconomyRig::table(int id, int x, const std::string& children) {
    return formatText(R"(<obj id="%d" type="table" x="%d" w="100" h="500" rows="10" rShw="10" dx="0" dy="0">)", id, x) +
           children + "</obj>";
}

} // namespace tessarine::test
