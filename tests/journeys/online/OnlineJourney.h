/*
 * Gives the online tests a project to fill, a game to play it and a server that answers on this
 * machine. The helpers return pieces of scene markup that a test joins into screens, while
 * button() and counted() also add resources or objects to the project and hand out ids. A label
 * given to button() is later the key by which click() and awaitButton() find its place. Ids that a
 * test writes by hand share one range with those handed out here and must stay clear of them.
 */
#pragma once

#include "common/formats/icf/DebugAccess.h"
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"
#include "tests/support/server/StandInBackend.h"

#include <QFileInfo>

namespace tessarine::test {

/// A game in the real Viewer, with a bar of buttons at the bottom, and the stand-in server that it talks to.
class OnlineJourney : public testing::Test {
protected:
    static constexpr int kCloudId = 500;
    static constexpr int kOptionsId = GameProject::kOptionsId;

    OnlineJourney() {
        for (const char* variable :
             {"http_proxy", "https_proxy", "all_proxy", "HTTP_PROXY", "HTTPS_PROXY", "ALL_PROXY"})
            game.installation.environment().remove(variable);
    }

    /// The next place of the bar.
    QString button(const QString& label, const QString& actions, const QString& attributes = {}) {
        // Taken before the label is added, so the first button gets 100 and the next 101, for both
        // the picture and the object. Labels must differ within a test, because the place is
        // looked up by label.
        const int id = kFirstButtonId + m_labels.size();
        m_labels << label;
        project.addImage(id, GameProject::box({90, 50}, kButtonColour, label));
        return QString(R"(<obj id="%1" type="button" nm="b%1" res="%1" x="%2" y="%3" %4>%5</obj>)")
            .arg(id)
            .arg(placeOf(label).x())
            .arg(placeOf(label).y())
            .arg(attributes, actions);
    }
    static QString enter(int id, const QString& state, const QString& group = "nst") {
        return QString(R"(<%1 obj="%2" st="%3"/>)").arg(group).arg(id).arg(state);
    }
    static QString change(int id, const QString& parameter, const QString& value) {
        return QString(R"(<chg obj="%1" par="%2" val="%3"/>)").arg(id).arg(parameter, value);
    }
    // Screens are numbered in the order in which they were added, from 0.
    static QString toScreen(int index) { return QString(R"(scr="%1")").arg(GameProject::kFirstScreenId + index); }
    /// A group that counts its firings in the option of its name.
    QString counted(const QString& group) {
        // The option takes the name of the group, so counted("cloudst") is read as option cloudst.
        project.addGlobalObjects(GameProject::tally(m_nextTallyId, group));
        return enter(m_nextTallyId++, "count", group);
    }
    /// With its middle at the point.
    static QString text(int id, int x, int y, int width = 160) {
        // The markup wants the top left corner: text(7, 250, 25, 400) is placed at x 50 and y 5.
        return QString(R"(<obj id="%1" type="text" nm="t%1" x="%2" y="%3" w="%4" h="40" fs="20" fc1="ffffffff"
                               passClk="1"/>)")
            .arg(id)
            .arg(x - width / 2)
            .arg(y - 20)
            .arg(width);
    }
    static QString counter(int id, int x, int y) {
        return QString(
                   R"(<obj id="%1" type="counter" nm="c%1" x="%2" y="%3" fn="1" fs="20" fc="ffffff00" passClk="1"/>)")
            .arg(id)
            .arg(x)
            .arg(y);
    }
    static QString image(int id, int x, int y) {
        return QString(R"(<obj id="%1" type="image" nm="i%1" x="%2" y="%3" passClk="1"/>)").arg(id).arg(x).arg(y);
    }
    /// Its rows are 100 high, and the first has its middle at `rowMiddle(0)`.
    static QString rowsTable(int id, const QString& content = {}) {
        return QString(
                   R"(<obj id="%1" type="table" nm="rows" x="0" y="50" w="500" h="400" rows="8" rShw="4" dx="0" dy="0">%2</obj>)")
            .arg(id)
            .arg(content);
    }
    // The table starts at y 50 and is 500 wide, so row 0 has its middle at (250, 100) and row 2 at
    // (250, 300).
    static QPoint rowMiddle(int row) { return {250, 100 + 100 * row}; }

    /// On the screen that is never shown, as games have it.
    void addCloud(const QString& attributes, const QString& hooks = {}, const QString& progress = "level") {
        project.configure("Cloud", "url", backend.url());
        project.configure("Cloud", "app", StandInBackend::kApp);
        project.configure("Cloud", "key", StandInBackend::kKey);
        project.addGlobalObjects(
            QString(R"(<obj id="%1" type="cloud" nm="cloud" username="ann" cloud_major="%2" %3>%4</obj>)")
                .arg(kCloudId)
                .arg(progress, attributes, hooks));
    }
    void enableDebugMode() { project.configure("Game", "debug", kDebugAccessCode); }

    [[nodiscard]] bool start() {
        // Written on each start, so changes to the project between two runs take effect. The first
        // label must be on the opening screen, since its colour marks the game as ready.
        project.write();
        return game.start(project.folder()) && awaitButton(m_labels.first());
    }
    [[nodiscard]] bool awaitButton(const QString& label) const {
        // The box is 90 by 50, so this point lies 5 inside its upper left corner, away from the
        // lettering.
        return game.awaitColour(placeOf(label) - QPoint(40, 20), kButtonColour);
    }
    void click(const QString& label) const {
        // Waits for the button, so a click right after a change of screen is not lost.
        ASSERT_TRUE(awaitButton(label)) << label;
        game.click(placeOf(label));
    }
    [[nodiscard]] QString userFolder() const { return QFileInfo(game.optionsFile()).path(); }
    [[nodiscard]] static bool holds(const QString& file, const QByteArray& text) {
        // A file that cannot be read counts as one without the text.
        return readFile(file).valueOr({}).contains(text);
    }

    // The order matters: the backend is built on the server, and members are destroyed in reverse,
    // so the game goes before the server that it talks to.
    StandInServer server;
    StandInBackend backend{server};
    GameProject project;
    PlayedGame game;

private:
    static constexpr int kFirstButtonId = 100;
    static constexpr QColor kButtonColour{0, 110, 160};

    // Places are 96 apart: the fourth label is at x 348. An unknown label has index -1 and falls
    // at x -36, outside the window.
    [[nodiscard]] QPoint placeOf(const QString& label) const { return {60 + 96 * m_labels.indexOf(label), 550}; }

    QStringList m_labels;
    // The tallies count up from here, above the buttons and the cloud object.
    int m_nextTallyId = 600;
};

} // namespace tessarine::test
