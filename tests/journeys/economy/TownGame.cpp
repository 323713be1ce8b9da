/*
 * Assembles a complete small game as text: a map screen that holds the windows and the managers,
 * and three further screens on which places are played. The builders refer to each other's objects
 * by "$name", and economy() and tasks() link the windows that the other builders write. Buttons
 * put a manager into a state, and the managers in turn drive the windows and machines linked to
 * them. Row numbers given in addTexts() return as the ids of items, places and tasks, so the two
 * sides have to be changed together.
 */
#include "tests/journeys/economy/TownGame.h"

namespace tessarine::test {
namespace {

// A pointer to a static method loses its default arguments, so the short forms that rely on
// defaults are lambdas.
const auto act = [](const QString& object, const QString& state, std::optional<int> param = {}) {
    return SceneWriter::act(object, state, param);
};
const auto object = [](const QString& type, const QString& name, const QString& attributes,
                       const QString& inside = {}) { return SceneWriter::object(type, name, attributes, inside); };
// Leaves the literal empty, so that a width can directly follow the place.
const auto text = [](const QString& name, QPoint place, int width = 150) {
    return SceneWriter::text(name, place, {}, width);
};
const auto icon = [](const QString& name, QPoint place) { return SceneWriter::icon(name, place); };
// These are called with all their arguments, so plain function pointers are enough.
constexpr auto counter = SceneWriter::counter;
constexpr auto links = SceneWriter::links;
constexpr auto set = SceneWriter::set;

/// The attributes that name the objects "ROW.name" of a row.
QString rowLinks(const QString& row, const QString& names) {
    // links() writes one "$" per name, so the prefix lands once in each: row "goal" and name "ico"
    // give ico="$goal.ico". withIds() accepts dots, so this is a single name with its own id.
    return links(names).replace("$", '$' + row + '.');
}

/// A state of a machine on the map, noted as those of windows are.
QString look(const QString& machine, const QString& state, const QString& attributes) {
    // Writes the same "state.NAME" option as SceneWriter::window, but leaves the appearance to the
    // caller, who passes an opacity instead of vis.
    return QString(R"(<st id="%2"><init %3/><set obj="$options" par="state.%1" val="%2"/></st>)")
        .arg(machine, state, attributes);
}

} // namespace

// The builders only return text, while their pictures and the place notes are stored as they run.
// The order in which the operands of a long sum run is not fixed, so picture numbers may differ
// and must be taken from addImage() and not be written by hand.
TownGame::TownGame() {
    addTexts();
    // The game saves by itself only now and then; a test wants to see each change.
    const QString saver = object("machine", "saver", {},
                                 R"(<st id="save">)" + set("options", "save") + R"(<wait tm="100" go="save"/></st>)");
    // Each split gives offerPrice another val, 2 or 3. The split ids 140 and 141 are also the text
    // rows "cheap" and "dear".
    const QString splitTest = object("splitmanager", "split", {}, R"(<splitset id="1">
        <split id="140"><param obj="$offerPrice" par="val" val="2"/></split><split id="141"><param obj="$offerPrice" par="val" val="3"/></split></splitset>)");
    // The whole screen is joined before the names are replaced. Objects may therefore name each
    // other in a circle, as items and economy do, since an id is given at the first mention.
    project.addScreen(scene.withIds(splitTest + map() + playWindows() + shopWindows() + collectionWindows() +
                                    taskWindows() + miniGameWindows() + offer() + economy() + tasks() + saver));
    // The screens are added without a number, so their order has to match the scr values in
    // economy(): 9001 for these buttons, shared by the garden and the troll, 9002 for the cellar
    // and 9003 for the battle.
    project.addScreen(scene.withIds(scene.button("win", "Win", {200, 300}, act("economy", "completed")) +
                                    scene.button("beat", "Beat", {400, 300}, act("economy", "monster_completed")) +
                                    scene.button("lose", "Lose", {600, 300}, act("economy", "monster_failed"))));
    project.addScreen(scene.withIds(cellar()));
    project.addScreen(scene.withIds(battle()));
    project.write();
}

void TownGame::addTexts() {
    // Rows 100 to 104 are places, the fog and monsters, 110 is the collection, 111 to 126 are
    // things to own, and 130 to 134 serve the tasks. The same numbers stand in economy() and
    // tasks(), so a row can't be renumbered here alone.
    const std::tuple<int, const char*, QColor> rows[] = {
        {100, "Garden", Qt::darkGreen}, {101, "Cellar", Qt::darkGray},   {102, "Fog", Qt::lightGray},
        {103, "Troll", Qt::darkRed},    {104, "Ogre", Qt::red},          {110, "Leaves", Qt::darkYellow},
        {111, "Oak leaf", kLeafColour}, {112, "Elm leaf", Qt::darkCyan}, {120, "Apple", kAppleColour},
        {121, "Amulet", kAmuletColour}, {122, "Chest", Qt::yellow},      {123, "Charm", Qt::cyan},
        {124, "Pie", Qt::magenta},      {125, "Glue", Qt::white},        {126, "Crown", Qt::black},
        {130, "1812", Qt::blue},        {131, "1815", Qt::darkBlue},     {132, "Diary", Qt::gray},
        {133, "A riddle", Qt::green},   {134, "Buy it", Qt::gray},       {140, "cheap", Qt::gray},
        {141, "dear", Qt::gray}};
    // The name goes first because addRow() takes the icon's letters from it: row 111 shows "Oa"
    // and has the further text "About Oak leaf".
    for (const auto& [id, name, colour] : rows)
        scene.addRow(id, {name, QString("About ") + name, QString("The end of ") + name}, colour);
}

QString TownGame::map() {
    QString objects = SceneWriter::icon("map", {400, 300},
                                        "res=\"" + scene.addImage(GameProject::box({800, 600}, kMapColour)) + '"') +
                      counter("cntLev", "Level", {80, 20}) + counter("cntExp", "Exp", {150, 20}) +
                      counter("cntEn", "Energy", {270, 20}) + counter("cntRes1", "Coins", {380, 20}) +
                      counter("cntRes2", "Gems", {490, 20}) + icon("effectIcon", {600, 25}) +
                      counter("effectTime", "", {630, 25}) +
                      scene.table("taskTable", {10, 80, 80, 420}, {1, 7}, R"(<tapst obj="$tasks" st="show"/>)");
    // The index is sent as the param of "location", so the names must keep the order of the
    // loc_hid elements in economy(). Garden is 0 at x 200 and Cellar is 1 at x 320. The machines
    // are the ico of those locations, and their states differ in opacity.
    for (int index = 0; const QString name : {"Garden", "Cellar"}) {
        objects +=
            object("machine", name, {},
                   look(name, "locked", R"(al="0.3")") + look(name, "open", R"(al="1")") +
                       look(name, "anomaly_0", R"(al="0.7")") +
                       scene.button(name + ".open", name, {200 + 120 * index, 70}, act("economy", "location", index)));
        ++index;
    }
    // The params 0 and 1 follow the order of the monster elements in economy(). The shelf starts
    // at {700, 35} and has two cells of 50 by 50, so the middle of the first is {725, 60}, which
    // is kShelf.
    objects += scene.button("troll", "Troll", {440, 70}, act("economy", "monster", 0)) +
               scene.button("ogre", "Ogre", {560, 70}, act("economy", "monster", 1)) +
               scene.table("shelf", {kShelf - QPoint(25, 25), QSize(100, 50)}, {2, 1}) +
               object("collection", "keepsakes", R"(table="$shelf" numobj="2")",
                      R"(<chgOk obj="$options" par="keepsakes" val="all"/>)");
    // Actions are written in the order they should run: Store, Bag and Craft choose a list before
    // they open the one shop window, and Errand sets gen_loc before it generates. Names are
    // case-sensitive, so the button "Diary" and the window "diary" are two objects, as are "Tasks"
    // and "tasks".
    const std::pair<const char*, QString> menu[] = {
        {"Store", act("items", "store") + act("shop", "open")},
        {"Bag", act("items", "inventory") + act("shop", "open")},
        {"Craft", act("items", "craft") + act("shop", "open")},
        {"Sets", act("economy", "collections") + act("sets", "open")},
        {"Tasks", act("tasks", "generate")},
        {"Check", act("tasks", "check")},
        {"Diary",
         act("tasks", "log_check") + act("tasks", "log_show") + act("years", "refresh") + act("diary", "open")},
        {"Offers", act("sales", "check")},
        {"Fog", act("economy", "anomaly_set_everywhere", 0)},
        {"Errand", R"(<chg obj="$tasks" par="gen_loc" val="0"/>)" + act("tasks", "generate")},
        {"Riddle", act("tasks", "generate_plot", 1) + act("tasks", "refresh")},
        {"Patch",
         R"(<chg obj="$options" par="p.redeem_patch.patch0.key" val="res2"/><chg obj="$options" par="p.redeem_patch.patch0.value" val="7"/>
            <chg obj="$options" par="p.redeem_patch.num" val="1"/>)"}};
    for (int index = 0; const auto& [name, actions] : menu) {
        // Seven buttons fill a line. Diary, index 6, stands at {720, 535}, and Offers, index 7,
        // starts the next line at {150, 575}.
        objects += scene.button(name, name, {150 + index % 7 * 95, 535 + index / 7 * 40}, actions);
        ++index;
    }
    // "arrival" waits 50 and then lets the economy finish a played place, look for a gift and
    // refresh the tasks. "animRes1", which economy() links, waits 500 between "show" and "pay",
    // and settles the reward before the level.
    return objects +
           object("machine", "arrival", {},
                  R"(<st id="wait"><wait tm="50" go="go"/></st><st id="go">)" + set("economy", "completed_animation") +
                      set("economy", "check_redeem") + set("tasks", "refresh") + "</st>") +
           object("machine", "animRes1", {},
                  R"(<st id="idle"/><st id="show"><wait tm="500" go="pay"/></st><st id="pay">)" +
                      set("economy", "completed_reward") + set("economy", "level_up") + "</st>");
}

QString TownGame::cellar() {
    // The list is on this screen, but the collection "keepsakes" is on the map. The link works
    // because withIds() keeps its table between screens. The row is the item's text row, 120 or
    // 121.
    const auto hidden = [this](const QString& name, int row, QPoint place, QRgb colour) {
        return object("hidobj", name,
                      QString(R"(lst="$wanted" col="$keepsakes" txtID="%1" x="%2" y="%3" res="%4")")
                          .arg(row)
                          .arg(place.x())
                          .arg(place.y())
                          .arg(scene.addImage(GameProject::disc(40, colour))));
    };
    // Two objects are hidden, and that count returns in n, hdn_num and hdn_num_max of the cellar
    // in economy(), in the columns of this table and in those of the shelf. When the list is done,
    // the keepsakes are flushed before the economy is told of the completion.
    return hidden("apple", 120, kHiddenApple, kAppleColour) + hidden("amulet", 121, kHiddenAmulet, kAmuletColour) +
           scene.table("words", {200, 520, 400, 50}, {2, 1}) +
           object("hidlst", "wanted", R"(table="$words" vf="9000" game_id="cellar")",
                  R"(<nstOk obj="$keepsakes" st="flush"/><nstOk obj="$economy" st="completed"/>)");
}

QString TownGame::battle() {
    // The ogre's entry in economy() points to "duel" and sets begehp to 150. A strike sends
    // "bonusdmg1", whose item is 123, the charm, and the end of the duel reports
    // "monster_completed" just as the button "beat" does.
    return counter("health", "Ogre", {400, 200}) +
           scene.button("strike", "Strike", {400, 300}, act("duel", "bonusdmg1")) +
           object("matchbattle", "duel", R"(items="$items" itdmg1="123" eshields="0" objehpc1="$health")",
                  act("economy", "monster_completed"));
}

// economy() links these objects by exactly these names. A name changed on one side only raises no
// error: withIds() would give the link an id that no object has. The endings 2, 3 and 4 keep the
// fields of the windows apart, since all names share one table.
QString TownGame::playWindows() {
    // "open_res2" belongs to the gift of res2 that the Patch button sets up, and closing that
    // window adds the gift before the update. The flyer notes "hide" and "collection" among the
    // options, but not "wait" and "arrive", and on arrival reports "col_item_found".
    return scene.window("wndroot", "open open_energy open_lvl",
                        text("txtname", {160, 130}) + text("anname", {160, 160}) +
                            counter("cntleven", "Energy", {240, 200}) + counter("cntlevenan", "+", {300, 200}) +
                            counter("cntres1award", "Coins", {240, 230}) + counter("cntres1awardan", "+", {300, 230}) +
                            scene.table("tblcol", {160, 260, 300, 60}, {5, 1}) +
                            scene.button("play", "Play", {430, 460}, act("economy", "play"))) +
           scene.window("wndroot2", "open",
                        text("txtname2", {160, 130}) + counter("cntres1award2", "Coins", {240, 230}) +
                            counter("cntres1awardan2", "+", {300, 230}) +
                            scene.table("tblcol2", {160, 260, 300, 60}, {5, 1})) +
           scene.window("wndlevel2", "open",
                        counter("wndlevelLvl2", "Level", {240, 200}) + text("wndlevelldsc2", {160, 240})) +
           scene.window("wndroot3", "open open_item",
                        text("txtname3", {160, 130}) + icon("itemico3", {200, 200}) +
                            counter("cntitemp3", "Price", {300, 200}) +
                            scene.button("btnitem3", "Buy", {430, 200}, act("economy", "monster_buy")) +
                            scene.button("fight", "Fight", {430, 460}, act("economy", "monster_play"))) +
           scene.window("wndroot4", "open",
                        text("txtname4", {160, 130}) + counter("cntres1award4", "Coins", {240, 230})) +
           scene.window("wndredeem", "open_res2", counter("cntredeem", "A gift of", {300, 230}),
                        act("economy", "add_redeem") + act("economy", "update")) +
           object("machine", "flyer", R"(x="300" y="400" passClk="1")",
                  look("flyer", "hide", R"(al="0")") +
                      R"(<st id="wait"><init al="1"/><move dx="300" tm="400" go="arrive"/></st><st id="arrive">)" +
                      set("economy", "col_item_found") + "</st>" + look("flyer", "collection", R"(al="1")"));
}

QString TownGame::shopWindows() {
    // Makes the template of a list row. Every row has a name and an ico, and parts must list
    // whatever else inside holds, without the prefix. The offsets from -220 to 190 fit a cell that
    // is 500 wide and reaches 250 to each side of its middle.
    const auto row = [&](const QString& type, const QString& name, const QString& parts, const QString& inside) {
        return object(type, name, R"(eitems="$items")" + rowLinks(name, "name ico " + parts),
                      icon(name + ".ico", {-220, 0}) + text(name + ".name", {-180, 0}) + inside);
    };
    // The three templates share one table, and economy() ties them to the store, the bag and the
    // craft list. Buttons in a row address the row itself, while those in buwnd, suwnd and cuwnd
    // address "items". The seven rows leave room for each value of Ware.
    return scene.window("shop", "open",
                        scene.table("list", {140, 150, 500, 350}, {1, 7}) +
                            row("estoreitem", "ware", "price btnSell",
                                counter("ware.price", "Price", {20, 0}) +
                                    scene.button("ware.btnSell", "Buy", {190, 0}, act("ware", "buy"))) +
                            row("einventoryitem", "own", "cnt btnUse btnSell1",
                                counter("own.cnt", "Owned", {0, 0}) +
                                    scene.button("own.btnUse", "Use", {190, 0}, act("own", "use")) +
                                    scene.button("own.btnSell1", "Sell", {95, 0}, act("own", "sell"))) +
                            row("ecraftitem", "recipe", "cnt btnMake",
                                counter("recipe.cnt", "Percent", {20, 0}) +
                                    scene.button("recipe.btnMake", "Make", {190, 0}, act("recipe", "craft")))) +
           scene.window("buwnd", "open",
                        icon("buico", {180, 140}) + text("butxt", {220, 140}) +
                            counter("buprice", "Price", {240, 200}) + counter("bunum", "Owned", {240, 230}) +
                            scene.button("bubuy", "Buy", {430, 460}, act("items", "buy"))) +
           scene.window("suwnd", "open",
                        text("sutxt", {220, 140}) + scene.button("subuy", "Sell", {430, 460}, act("items", "sell"))) +
           scene.window("cuwnd", "open",
                        text("cutxt", {220, 140}) + scene.table("cutable", {160, 200, 200, 100}, {2, 2}) +
                            scene.button("cucraft", "Craft", {430, 460}, act("items", "craft_item")));
}

QString TownGame::collectionWindows() {
    // The parts of the template carry the prefix "set", although the object is called
    // collTemplate. The names "charger.ico" and "charger.nm" differ from their attributes, so
    // economy() links them by hand in no_charger and not through links().
    return scene.window(
               "sets", "open",
               scene.table("collTable", {140, 150, 500, 200}, {1, 2}) +
                   object("ecollection", "collTemplate",
                          R"(economics="$economy")" + rowLinks("set", "name table charger1 btnSell1"),
                          text("set.name", {-240, 0}) + scene.table("set.table", {-150, -25, 150, 50}, {3, 1}) +
                              icon("set.charger1", {70, 0}) +
                              scene.button("set.btnSell1", "Trade in", {190, 0}, act("collTemplate", "collection")))) +
           scene.window("wndcharger", "open",
                        icon("charger.ico", {180, 200}) + text("charger.nm", {220, 200}) +
                            counter("wndchargerres1", "Price", {240, 260}) +
                            scene.button("wndchargerbutton", "Buy", {430, 460}, act("economy", "buy_charger", -1))) +
           scene.window("wndcolrew", "open", text("txtcolrew", {160, 140}) + icon("icocolrew", {200, 200}));
}

QString TownGame::taskWindows() {
    // The prefix "goal" is only for the parts. The button addresses the object by its own name,
    // etaskitem, which tasks() links.
    const QString goalRow =
        object("etaskitem", "etaskitem", R"(taskorganizer="$tasks")" + rowLinks("goal", "ico desc cnt cnt2 price buy"),
               icon("goal.ico", {-220, 0}) + text("goal.desc", {-190, 0}) + counter("goal.cnt", "", {-20, 0}) +
                   counter("goal.cnt2", "of", {30, 0}) + counter("goal.price", "", {110, 0}) +
                   scene.button("goal.buy", "Buy", {190, 0}, act("etaskitem", "buy")));
    // Closing "done" is what asks for the task's reward, so a test has to press "done.close" to be
    // paid. In the diary a tap on the table of centuries puts "years" into "decade", and "years"
    // has the decade window and its table as links. The cells of that first table are 25 by 20.
    return scene.window("task", "show show_old char_1",
                        text("task.idobj", {160, 130}) + text("task.dscobj", {160, 160}, 300) +
                            scene.table("task.table", {140, 200, 500, 100}, {1, 2}) + goalRow +
                            scene.table("task.tblHints", {140, 320, 300, 60}, {1, 2}) +
                            scene.button("hint", "Hint", {430, 460}, act("tasks", "add_hint"))) +
           scene.window("done", "show lose char_1",
                        text("done.text", {160, 160}, 300) + counter("done.coins", "Coins", {240, 230}),
                        act("tasks", "task_reward")) +
           scene.window(
               "diary", "open",
               scene.table("logbook", {440, 160, 280, 60}, {1, 2}) +
                   scene.table("centuries", {140, 100, 275, 400}, {11, 20}, R"(<tapst obj="$years" st="decade"/>)")) +
           scene.window("decade", "open", scene.table("dectable", {140, 100, 400, 400}, {2, 10}));
}

QString TownGame::miniGameWindows() {
    QString years;
    // The text names count from 1 and the guesses from 0: slot 0 fills "taska13" and sends 0, slot
    // 3 fills "taska43" and sends 3. tasks() links the four texts by these names.
    for (int slot = 0; slot < 4; ++slot) {
        years +=
            text("taska" + QString::number(slot + 1) + '3', {300, 200 + 50 * slot}) +
            scene.button(QString("year%1").arg(slot), "This", {220, 200 + 50 * slot}, act("tasks", "guess_year", slot));
    }
    // Follows the reward in the closing actions, so the task table is refreshed after the game has
    // been settled.
    const QString refresh = act("tasks", "refresh");
    // Stands between the organizer and the window, to let the test know the right answer.
    const QString asker =
        object("machine", "who3", {},
               R"(<st id="idle"/><st id="show"><set obj="$options" par="year" obj2="$tasks" par2="year_answer"/>)" +
                   set("quiz", "show") + R"(</st><st id="win">)" + set("quiz", "win") + "</st>");
    // tasks() links "who3", the asker, where the quiz window would be expected. The asker copies
    // year_answer to the option "year" before it shows the quiz, so the answer is there once
    // "state.quiz" reads "show". "who2" has nothing to collect and simply closes.
    return scene.window("who", "show win fail",
                        icon("ico", {200, 200}) +
                            scene.button("owner", "The baker", {430, 460}, act("tasks", "guess", 2)),
                        act("tasks", "guess_who_reward") + refresh) +
           asker +
           scene.window("quiz", "show win", text("taskq3", {160, 140}, 300) + years,
                        act("tasks", "guess_year_reward") + refresh) +
           scene.window("whoRoul", "show", {}, act("tasks", "roulette_complete") + refresh) +
           scene.window("whoErase", "show", icon("icoErase", {200, 200}), act("tasks", "eraser_complete") + refresh) +
           scene.window("who2", "show win", text("name", {160, 140}) + counter("cntres12", "Coins", {240, 230}));
}

QString TownGame::offer() {
    // The Offers button makes "sales" check its group, whose event opens the offerer. That machine
    // adds 1 to "offers" and copies the price before it opens the window. The price counter is
    // written without SceneWriter::counter, so it leaves no "shown" option, and this copy is what
    // a test can read. The product id "gems" must be the same in the button, the store and the
    // wallet, which holds 50 of res2 for it.
    return scene.window(
               "offer", "open",
               object("counter", "offerPrice", R"(x="300" y="200" fn="0")") +
                   scene.button("pay", "Pay", {430, 460}, R"(<buy buyID="gems" objOk="$economy" buyOk="update"/>)")) +
           object("machine", "offerer", {},
                  R"(<st id="idle"/><st id="open"><set obj="$options" par="offers" op="+" val="1"/>
               <set obj="$options" par="price" obj2="$offerPrice" par2="val"/>)" +
                      set("offer", "open") + "</st>") +
           object("salesmanager", "sales", {},
                  R"(<users_group _gr_id_="notpaying_playing" t_last_buy_max="99999" t_days_max="9" t_last_ses_max="9">
               <event ev_id="1" ev_obj="$offerer" ev_st="open"/></users_group>)") +
           object("store", "store", links("wallet"), R"(<inapp id="gems" consumable="1"/>)") +
           object("wallet", "wallet", R"(economics="$economy")", R"(<inapp id="gems" res2="50"/>)");
}

QString TownGame::economy() {
    // The order of elements matters, as the map addresses locations and monsters by position. The
    // item elements run from 120 to 126 in the order of Ware, Apple to Crown. Ids inside the
    // elements are text rows: the pie, 124, takes two of 120, the collection 110 is made of 111
    // and 112, uses the charger 125 and gives 126. The long list of links may span lines because
    // links() folds the white space.
    return object(
               "eitems", "items",
               R"(economics="$economy" table="$list" storeTemplate="$ware" invTemplate="$own" craftTemplate="$recipe")" +
                   links("buwnd buico butxt buprice bunum bubuy suwnd sutxt subuy cuwnd cutxt cutable cucraft")) +
           object(
               "economics", "economy",
               R"(begRes1="100" dExp="0,10,100" maxEn="50" tmEn="600000" decMonstrLev="1")" +
                   links(
                       R"(items tasks cntLev cntExp cntEn cntRes1 cntRes2 animRes1 wndroot txtname anname cntleven cntlevenan cntres1award
                          cntres1awardan tblcol wndroot2 txtname2 cntres1award2 cntres1awardan2 tblcol2 wndlevel2 wndlevelLvl2 wndlevelldsc2
                          wndroot3 txtname3 itemico3 cntitemp3 btnitem3 wndroot4 txtname4 cntres1award4 wndredeem cntredeem collTable
                          collTemplate wndcharger wndchargerres1 wndchargerbutton wndcolrew txtcolrew icocolrew)"),
               R"(<anomaly id="102" en="0.5" r1="0.5"/><flyer obj="$flyer"/><timeeffect ico="$effectIcon" timer="$effectTime"/>
                     <no_charger ico="$charger.ico" nm="$charger.nm"/>
                     <loc_hid name="100" ico="$Garden" scr="9001"><level len="10" lres1="18" lexp="10" hdn_kind="1" hdn_score="9" litems="111"/></loc_hid>
                     <loc_hid name="101" ico="$Cellar" scr="9002" hdn="$wanted" n="2"><level len="10" lres2="6" hdn_kind="1" hdn_num="2" hdn_num_max="2"/></loc_hid>
                     <monster name="103" scr="9001" max="99" item="123" itnum="2">
                         <slevel en="5" res1="3" score="10" const="10"/><slevel en="5" score="10" penal="4"/></monster>
                     <monster name="104" scr="9003" max="99" mbattle="$duel"><slevel en="7" res1="30" begehp="150"/></monster>
                     <collection name="110" items="111,112" chargers="125" cres2="9" creward="126"/>
                     <item nm="120" res1="5" en="10" sell="1" sres1="2"/><item nm="121" res1="10" tm="4" dRes1="50"/>
                     <item nm="122" res1="20" num="0" items="120,111,112"/><item nm="123" res1="4" use="0"/>
                     <item nm="124" res1="30"><ingr id="120" inum="2"/></item><item nm="125" res1="6" use="0"/><item nm="126" minlvl="9"/>)");
}

QString TownGame::tasks() {
    // Returns a whole attribute with a space in front, so that results can be joined directly to
    // other attributes.
    const auto image = [this](const char* key, const QColor& colour, const char* label, int size = 44) {
        return QString(R"( %1="%2")").arg(key, scene.addImage(GameProject::box({size, size}, colour, label)));
    };
    QList<QImage> bars;
    for (const QColor colour : {Qt::lightGray, Qt::yellow, Qt::red})
        bars << GameProject::box({18, 14}, colour);
    // The three bars are stored under 500, the number that "years" names in both roman and hysto.
    project.addFrames(500, bars);
    // Both playable tasks use the same windows, so the attributes are written once. The organizer
    // repeats them with the ending _g.
    const QString windows = R"(who="$task" who_2="$done" dscobj_2="$done.text" cntRes1_2="$done.coins")" +
                            rowLinks("task", "idobj dscobj table tblHints");
    // The list for links() is made of two literals that the compiler joins, so the space after
    // taska43 keeps it apart from whoRoul. Each task tag stays open until the windows are added,
    // which is why the next piece starts with ">". Task 130 asks for item 125 and leads to 131,
    // whose loc of 1 is the cellar, counted from 0 as on the map.
    return object("globaltimer", "gltimer", {}) + object("statesmanager", "stman", {}) +
           object(
               "taskorganizer", "tasks",
               R"(economics="$economy" table="$taskTable" freq="1" freq3="1" freqRoul="1" freqErase="1" tres2="1" tres23="2" tres12="11"
                     bonusesErase="123" aphorisms="133" gen_face="0" tres2_min="4" who_g="$task" idobj_g="$task.idobj" table_g="$task.table" who_2_g="$done")" +
                   links("items gltimer stman etaskitem logbook who ico who3 taskq3 taska13 taska23 taska33 taska43 "
                         "whoRoul whoErase icoErase who2 name cntres12") +
                   image("tblico", Qt::darkMagenta, "Who") + image("tblico3", Qt::darkCyan, "Year") +
                   image("tblicoRoul", Qt::darkRed, "Luck") + image("tblicoErase", Qt::darkGray, "Rub") +
                   image("tblico2", Qt::darkGreen, "Go") + image("newtaskico", Qt::yellow, "", 8),
               R"(<task id="130" tres1="25" texp="3" hints="134" next="131" )" + windows +
                   R"(><subt1 item="125" pres1="7" owner="2"/></task>
                     <task id="131" reusable="2" tmGen="1" tm="600" tres1="500" )" +
                   windows + R"(><subt1 loc="1"/></task>
                     <task id="132" log="1" before="130"/>)") +
           object("lncustomlogbook", "years",
                  R"(table="$centuries" decwndroot="$decade" roman="500" hysto="500")" + links("tasks dectable"));
}

} // namespace tessarine::test
