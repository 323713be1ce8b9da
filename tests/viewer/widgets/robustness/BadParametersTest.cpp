#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/SceneRig.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

constexpr int kSubjectId = 5;
/// The id 1 names an image and a button, 2 a machine and 5 the object itself.
constexpr const char* kBadValues[] = {"", "0", "-7", "1", "2", "5", "2147483647", "-2147483648", "3e38", "nan"};

/// What the object catalogue knows of each class, read from the fragments beside the sources.
class Catalogue {
public:
    Catalogue() {
        for (const char* room : {"viewer", "levelcomposer/catalogue"}) {
            for (const auto& file : std::filesystem::recursive_directory_iterator(sourceFolder() / room))
                read(file.path());
        }
    }

    /// An element with a harmless value for each parameter and one of each group; null for a class without an entry.
    [[nodiscard]] GDataPtr sample(const std::string& tag) const {
        const GData* entry = m_entries.findChild(tag);
        const GDataPtr element = entry ? std::make_shared<GData>("obj") : nullptr;
        if (entry)
            fill(*element, *entry);
        return element;
    }

private:
    void read(const std::filesystem::path& path) {
        const std::string kind = path.stem().extension().string();
        GData fragment;
        if ((kind != ".entry" && kind != ".part") ||
            !fragment.loadFromString("<all>" + *GData::readFile(path, false) + "</all>"))
            return;
        GData& home = kind == ".entry" ? m_entries : m_parts.addChild(path.stem().stem().string());
        for (const GDataPtr& child : fragment.children())
            home.appendChild(child);
    }

    void fill(GData& element, const GData& description) const {
        // The size of a group may be that of a grid, which every tick of every case works through.
        const char* side = element.tag() == "obj" ? "60" : "6";
        for (const GDataPtr& property : description.children()) {
            const std::string type = property->getStr("type");
            const std::string key = property->getStr("id");
            if (property->tag() == "use")
                fill(element, *m_parts.findChild(property->getStr("part")));
            else if (type == "add")
                fill(element.addChild(key), *property);
            else if (type == "group" || type.ends_with("_editor"))
                fill(element, *property);
            else if (!key.empty())
                element.setAttr(key, key == "w" || key == "h" ? side
                                                              : property->getStr("value", type == "resid" ? "1" : ""));
        }
    }

    GData m_entries;
    GData m_parts;
};

/// The dotted path of every attribute.
std::vector<std::string> pathsOf(const GData& element, const std::string& prefix = {}) {
    std::vector<std::string> paths;
    for (const GData::Attribute& attribute : element.attrs())
        paths.push_back(prefix + attribute.name);
    for (const GDataPtr& child : element.children())
        std::ranges::copy(pathsOf(*child, prefix + child->tag() + '.'), std::back_inserter(paths));
    return paths;
}

void exercise(SceneRig& rig, const std::string& tag, const GDataPtr& element) {
    element->setValueInt("id", kSubjectId);
    element->setAttr("type", tag);
    GObject& subject = *rig.engine().factory.Create(tag, rig.engine(), element);
    rig.engine().objects.place(subject);
    rig.object(SceneRig::kStageId).addChild(subject);
    ResourceLists resources;
    subject.init();
    subject.getResources(resources);
    subject.start();

    const auto pass = [&](float dt) {
        if (!subject.isDestroyed())
            subject.timer(dt);
    };
    const auto draw = [&] {
        rig.media.render.startFrame();
        subject.draw(rig.media.render);
        rig.media.render.endFrame();
    };
    pass(10);
    draw();
    rig.press(10, 10);
    rig.dragTo(40, 45);
    rig.release(40, 45);
    rig.click(10, 10);
    rig.game().onWheel(Wheel::TowardUser, {10, 10});
    rig.game().onText("a\b\b\r");
    for (const std::string_view state : subject.stateNames()) {
        subject.state(state);
        pass(40);
    }
    subject.init();
    pass(1500);
    draw();
    subject.destroy();
    rig.engine().objects.collect();
    consoleLines().clear();
}

struct Case {
    std::string name;
    std::string tag;
    std::span<const char* const> values;
};

std::vector<Case> allCases() {
    std::vector<Case> cases;
    for (const std::string& tag : SceneRig().engine().factory.tags()) {
        // With its hundreds of parameters it gets a case for each value, to stay well within the time limit.
        if (tag == "economics") {
            for (std::size_t i = 0; i < std::size(kBadValues); ++i)
                cases.push_back({tag + std::to_string(i), tag, std::span(kBadValues).subspan(i, 1)});
        } else {
            cases.push_back({tag, tag, kBadValues});
        }
    }
    return cases;
}

using SceneClass = TestWithParam<Case>;

/// A class passes by neither crashing nor hanging. It needs nothing here but its line in a registration list.
TEST_P(SceneClass, SurvivesBadParameters) {
    const Catalogue catalogue;
    const std::string& tag = GetParam().tag;
    // Scenes are no objects of the catalogue.
    const GDataPtr sample = catalogue.sample(tag == "stg" ? "image" : tag);
    ASSERT_TRUE(sample) << tag << " has no entry in the object catalogue";
    SceneRig rig;
    rig.log.on = false;
    rig.media.addImage(1, 16, 16, {.px = 8, .py = 8, .frames = 2});
    rig.load(R"(<obj id="1" type="button" x="300"/>)" + SceneRig::tally(2));
    exercise(rig, tag, std::make_shared<GData>("obj"));
    for (const char* value : GetParam().values) {
        const GDataPtr allBad = sample->copy();
        for (const std::string& path : pathsOf(*sample)) {
            const GDataPtr oneBad = sample->copy();
            oneBad->setValue(path, value);
            allBad->setValue(path, value);
            exercise(rig, tag, oneBad);
        }
        exercise(rig, tag, allBad);
    }
}

INSTANTIATE_TEST_SUITE_P(Every, SceneClass, ValuesIn(allCases()), [](const auto& each) { return each.param.name; });

} // namespace
} // namespace tessarine::viewer
