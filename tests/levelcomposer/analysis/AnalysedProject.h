/*
 * Builds the sample project that the analysis tests share and gives them short ways to reach its
 * objects and widgets. The constructor loads the types, adds resources, screens, scenes and
 * objects, then saves and opens the project, so tests work on what was read back. They look
 * objects up by name and take ids from the members and idOf(), as the numbers are given out during
 * building.
 */
#pragma once

#include "common/formats/xml/XmlText.h"
#include "tests/support/window/WindowRig.h"

#include <QAbstractButton>

namespace tessarine::level {

/// The real window on a small project:
///   menu:  back (sky, btnPlay -> sky), hud (Btn2 with a text, logic)
///   level: hud, which the two screens share
class AnalysedProject : public testing::Test, public test::WindowRig {
protected:
    explicit AnalysedProject(SaveMode mode = SaveMode::OneFile) : WindowRig(Types::Sample) {
        // The types come first because the objects below are made by type name.
        EXPECT_TRUE(sets.loadTypes(*parseXml(QByteArray(kTypes)), prompts));
        createProject("Game", mode, 2);
        skyImage = addImage("sky", {100, 50});
        coinImage = addImage("coin", {512, 512});
        greeting = addText("Hello");
        Screen& menu = addScreen("menu");
        Scene& back = addScene(menu, "back");
        Scene& hud = addScene(menu, "hud");
        addScreen("level").addScene(hud);
        // sky is made before btnPlay, whose objs property needs its id.
        const SceneObject& sky = addObject(back, "image", "sky", {Property{"res", number(skyImage)}});
        addObject(back, "image", "btnPlay", {Property{"res", number(coinImage)}, Property{"objs", number(sky.id())}});
        // Uses the coin as btnPlay does, which gives that image two users in different scenes. The
        // searches and the sharing checks count on it.
        addObject(hud, "text", "Btn2", {Property{"res", number(coinImage)}, Property{"tid", number(greeting)}});
        addObject(hud, "machine", "logic");
        saveAndOpen();
        // Drops whatever building and opening said, so tests can compare the complete list of
        // prompts.
        prompts.shown.clear();
    }

    static QString number(int value) { return QString::number(value); }

    [[nodiscard]] Project& project() const { return bench().project; }
    // The name has to exist, as the search result is dereferenced directly. Among objects of the
    // same name the first in the order of allObjects() is returned.
    [[nodiscard]] SceneObject& object(const QString& name) const {
        const QVector<SceneObject*> all = layout().allObjects();
        return **std::ranges::find(all, name, &SceneObject::getName);
    }
    [[nodiscard]] QString idOf(const QString& name) const { return number(object(name).id()); }
    [[nodiscard]] QString currentName() const { return project().currentItem()->getPropertyOwner()->getName(); }

    /// The one of that name which the user can see.
    template <typename Widget = QAbstractButton>
    [[nodiscard]] Widget& shown(const QString& name) const {
        // Widgets in different windows may bear the same name, so hidden ones are passed over. If
        // none is visible, qFatal ends the whole test program rather than one test.
        const QList<Widget*> all = window.findChildren<Widget*>(name);
        const auto found = std::ranges::find_if(all, &QWidget::isVisible);
        if (found == all.end())
            qFatal("No %s is shown", qPrintable(name));
        return **found;
    }
    void click(const QString& name) const { shown(name).click(); }

    int skyImage = 0;
    int coinImage = 0;
    int greeting = 0;

private:
    // Holds just the properties that the tests set or search for. trace belongs to images alone
    // and starts at 0, which find and replace relies on; the default txt, "Good day", is what the
    // text search finds.
    static constexpr char kTypes[] = R"(<types>
        <layouts><layout name="layout"><property type="string" id="nm"/></layout></layouts>
        <folders><fld name="fld"><property type="string" id="nm"/></fld></folders>
        <screens><scr name="scr"><property type="string" id="nm"/><property type="resid" id="curs"/></scr></screens>
        <stages><stg name="stg"><property type="string" id="nm"/></stg></stages>
        <objects>
        <image name="image"><property type="string" id="nm"/><property type="resid" id="res"/>
            <property type="objids" id="objs"/><property type="bool" id="trace" value="0"/></image>
        <text name="text"><property type="string" id="nm"/><property type="resid" id="res"/>
            <property type="strid" id="tid"/><property type="sndid" id="snd"/>
            <property type="add" id="chr"><property type="resid" id="img"/></property>
            <property type="string" id="txt" value="Good day"/><property type="string" id="fc1" value="80FFFFFF"/></text>
        <table name="table"><property type="string" id="nm"/></table>
        <machine name="machine"><property type="string" id="nm"/><property type="string" id="fc1" value="00FF00"/>
            <property type="sm_editor" id="states"><property type="string" id="id"/>
            <property type="add" id="set"><property type="objid" id="obj" dis="0"/>
                <property type="objid" id="obj2" dis="0"/></property>
            <property type="add" id="if"><property type="objid" id="obj" dis="0"/></property></property></machine>
        </objects></types>)";
};

} // namespace tessarine::level
