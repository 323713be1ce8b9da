/*
 * Drives the debugger's panels through a DebugServer with no viewer attached. What the server has
 * for the viewer is caught from a signal as compact JSON, and what a viewer would say is handed to
 * the server as JSON, so a test can follow a breakpoint in both directions. Other tests cover
 * object data, which arrives as XML text inside a message, and the log table with its column
 * filters.
 */
#include "tests/support/qt/QtTesting.h"

#include "levelcomposer/debugger/BreakpointsWidget.h"
#include "levelcomposer/debugger/LogWidget.h"
#include "tests/support/qt/Fakes.h"

#include <QCheckBox>
#include <QJsonArray>
#include <QJsonDocument>
#include <QLineEdit>
#include <QPushButton>
#include <QTableWidget>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

// The server is built from prompts, so prompts must be declared before it. Connecting in the
// constructor, ahead of any panel, lets sent hold the messages from the first click on.
struct Debugger : testing::Test {
    Debugger() {
        QObject::connect(&server, &DebugServer::messageForViewer, [this](const QJsonObject& object) {
            sent << QJsonDocument(object).toJson(QJsonDocument::Compact);
        });
    }

    void receive(const QByteArray& json) { server.handleMessage(QJsonDocument::fromJson(json).object()); }

    test::RecordingPrompts prompts;
    DebugServer server{prompts};
    QByteArrayList sent;
};

TEST_F(Debugger, TheViewerKnowsABreakpointWhileItsRowIsTicked) {
    BreakpointsWidget panel(server);
    auto& table = *panel.findChild<QTableWidget*>();
    const auto click = [&](const char* button) { panel.findChild<QPushButton*>(button)->click(); };
    const auto tick = [&](int row) { static_cast<QCheckBox*>(table.cellWidget(row, 0))->click(); };
    panel.addBreakpoint({3, "idle", "n"});
    panel.addBreakpoint({7});
    tick(0);
    table.selectRow(0);
    click("removeBreakpointButton");
    // Breakpoint 3 has left row 0, so the same call now ticks breakpoint 7.
    tick(0);

    click("continueDebugging");
    receive(R"({"bp": {"id": 7, "st": "take"}})");
    // The row is found by id: the message names the state "take", while breakpoint 7 was added
    // without a state.
    EXPECT_EQ(table.selectedItems().at(0)->text(), "7");
    click("continueDebugging");
    panel.disableAllBreakpoints();
    click("removeBreakpointButton");

    // After 7 is ticked just one more message follows, although the continue button is clicked
    // twice, all breakpoints are disabled and the row is removed. A breakpoint without a state
    // goes out as "*".
    EXPECT_THAT(sent, ElementsAre(R"({"bp":[{"id":3,"par":"n","st":"idle"}]})",
                                  R"({"bp":[{"act":2,"id":3,"par":"n","st":"idle"}]})", R"({"bp":[{"id":7,"st":"*"}]})",
                                  R"({"bp":[{"act":1}]})"));
}

TEST_F(Debugger, AViewerThatConnectsLaterGetsWhatIsTicked) {
    BreakpointsWidget panel(server);
    for (const int id : {3, 5, 7})
        panel.addBreakpoint({id, "idle"});
    for (const int row : {0, 2})
        static_cast<QCheckBox*>(panel.findChild<QTableWidget*>()->cellWidget(row, 0))->click();
    // Drops the messages of the two ticks, so that what remains is the answer to "ready": a single
    // message with 3 and 7 but not the unticked 5.
    sent.clear();
    receive(R"({"ready":1})");
    EXPECT_THAT(sent, ElementsAre(R"({"bp":[{"id":3,"st":"idle"},{"id":7,"st":"idle"}]})"));
}

TEST_F(Debugger, ABreakpointIsSwitchedOffBeforeItIsEdited) {
    BreakpointsWidget panel(server);
    auto& table = *panel.findChild<QTableWidget*>();
    panel.addBreakpoint({7});
    auto& box = *static_cast<QCheckBox*>(table.cellWidget(0, 0));
    box.click();
    // As F2 does, or typing.
    table.editItem(table.item(0, 1));
    EXPECT_FALSE(box.isChecked());
    EXPECT_EQ(sent.back(), R"({"bp":[{"act":2,"id":7,"st":"*"}]})");
}

TEST_F(Debugger, AnObjectsDataIsReadWithItsValuesUnchanged) {
    std::unique_ptr<XmlElement> received;
    QObject::connect(&server, &DebugServer::statemachineReceived,
                     [&](const XmlElement& root, const QVariantMap& values) {
                         received = root.clone();
                         EXPECT_THAT(values.keys(), ElementsAre("id", "st"));
                     });
    const auto dump = [&](const QString& data) {
        server.handleMessage({{"object", QJsonObject{{"id", 4}, {"st", "idle"}, {"data", data}}}});
    };

    // This is not well-formed XML: a bare & and < stand in values, and two names begin with a
    // digit. The values must arrive as written, while the names get an underscore in front.
    dump(R"(<obj nm="level 2 & a>b" 9x="1"><if op="<="/><1></1></obj>)");
    ASSERT_TRUE(received) << prompts.texts().join('\n');
    EXPECT_EQ(received->attribute("nm"), "level 2 & a>b");
    EXPECT_EQ(received->child("if")->attribute("op"), "<=");
    EXPECT_TRUE(received->hasAttribute("_9x") && received->child("_1"));

    dump(R"(<obj nm="say &quot;hi&quot; &#38; go"><if op="&lt;="/></obj>)");
    EXPECT_EQ(received->attribute("nm"), "say \"hi\" & go");
    EXPECT_EQ(received->child("if")->attribute("op"), "<=");

    dump("<obj><st></obj>");
    EXPECT_TRUE(prompts.said("Debugger received corrupt GData"));
}

TEST_F(Debugger, TheLogSplitsEntriesAndFiltersOnSeveralColumns) {
    const LogWidget log(server);
    auto& view = *log.findChild<QTableView*>();
    const auto filter = [&](int column, const QString& text) {
        // The filter text applies to the column of the current index, so the column is chosen
        // first. Since setText does not emit editingFinished, the signal is emitted by hand.
        view.setCurrentIndex(view.model()->index(0, column));
        log.findChild<QLineEdit*>()->setText(text);
        emit log.findChild<QLineEdit*>()->editingFinished();
    };
    receive(R"({"log": [{"level": 4, "channel": "net", "str": "05.03 14:07:09: a b no  answer"},
                        {"level": 4, "channel": "gfx", "str": "x"}, {"level": 3, "channel": "net"}]})");
    ASSERT_EQ(view.model()->rowCount(), 3);

    filter(0, "w");
    filter(2, "NET");

    // The first filter drops the entry of level 3, the second, which ignores case, the one of
    // channel gfx.
    ASSERT_EQ(view.model()->rowCount(), 1);
    EXPECT_EQ(view.model()->index(0, 1).data().toString(), "05.03 14:07:09");
    EXPECT_EQ(view.model()->index(0, 4).data().toString(), "no  answer");
    EXPECT_EQ(view.model()->headerData(2, Qt::Horizontal).toString(), "Channel\n(NET)");
}

} // namespace
} // namespace tessarine::level
