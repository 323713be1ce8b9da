#include "tests/journeys/losses/GameWork.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/playing/ShippedSample.h"

#include <QDir>

namespace tessarine::test {
namespace {

/// Places that no caption covers, from the pivots of a button and of a sign on the map.
constexpr QPoint kButtonEdge(-96, -6);
constexpr QPoint kSignRim(-33, -10);
constexpr QPoint kBackEdge(-20, 0);

/// Sets out for a search on the pier, over and over. The economy counts the plays, and the way there saves.
class SearchingThePier : public GameWork {
public:
    SearchingThePier() {
        EXPECT_TRUE(copyFolder(sourceFolder() / "samples/Lighthouse", toPath(m_game / "Lighthouse")));
        // The first task has been read, so that no window opens by itself.
        const QString begun = QString(R"(<options><p0 name="Sam"><tasks%1><t%2 s="2"/></tasks%1></p0></options>)")
                                  .arg(m_sample.idOf("tasks"), m_sample.textIdOf("q_pier"));
        EXPECT_TRUE(QDir().mkpath(folder()) && writeFile(folder() + "/options.xml", begun.toUtf8()));
    }

    QString folder() const override {
        return m_installation.homeFolder() + "/data/Tarvelmont Games/Tarvelmont/Lighthouse";
    }

    QList<int> storedNumbers() const override {
        viewer::GData options;
        if (!options.load(toPath(folder() + "/options.xml"), true))
            return {-1};
        const QString economy = "p0.ecomics" + m_sample.idOf("economy");
        return {options.getValueInt((economy + ".loc0.pc").toStdString())};
    }

    bool open() override {
        m_title = kViewerWindow;
        m_program = &m_installation.start(Program::Viewer, {}, m_game / "Lighthouse");
        return awaitObject("sign_pier_open", kSignRim);
    }

    void editAndSave() override {
        click(m_sample.placeOf("sign_pier_open"));
        if (awaitObject("loc_play", kButtonEdge))
            click(m_sample.placeOf("loc_play"));
        awaitObject("pier_back", kBackEdge);
    }

    bool complains() const override { return m_program->output().contains("saving XML file"); }
    void saveAgain() override { EXPECT_EQ(quit(), 0); }

private:
    bool awaitObject(const std::string& name, QPoint from) const {
        return await([&] {
            const QString window = m_display.findWindow(m_title);
            return !window.isEmpty() && m_sample.isShown(m_display.screenshot(window), name, from);
        });
    }

    const ShippedSample m_sample{"Lighthouse"};
    QtTemporaryFolder m_game;
};

} // namespace

std::unique_ptr<Work> searchingThePier() {
    return std::make_unique<SearchingThePier>();
}

} // namespace tessarine::test
