#pragma once

#include "tests/support/viewer/GameRig.h"
#include "tests/support/viewer/JsonMirror.h"

namespace tessarine::test {

/// A game of one scene, given as a text. Add images (`media.addImage`, or `engine().images.addImage` for real pixels)
/// and register classes first, then `load`.
class SceneRig : public GameRig {
public:
    /// Objects take ids below these.
    static constexpr int kScreenId = 1'000'001;
    static constexpr int kOtherScreenId = 1'000'002;
    static constexpr int kStageId = 1'000'003;

    explicit SceneRig(Drawing drawing = Drawing::Recorded) : GameRig(drawing) {
        project.write("viewer.xml", R"(<viewer><default prj="project.ridova" scr="0"/></viewer>)");
        project.write("project.ridova",
                      R"(<project><settings uid="1000003"><resource path="" base_name="imgs"/></settings>
            <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts></project>)");
        project.write("imgs.vova", R"(<resources max_int_id="99" max_int_fid="99"><files/></resources>)");
        openProject();
    }
    explicit SceneRig(std::string_view objects) : SceneRig() { load(objects); }

    /// The texts of the last frame as "text@x,y".
    [[nodiscard]] std::string drawnTexts() const {
        std::string all;
        for (const auto& drawn : media.fonts.drawn())
            all += viewer::formatText("%s%s@%g,%g", all.empty() ? "" : " ", drawn.text.c_str(), drawn.position.x,
                                      drawn.position.y);
        return all;
    }

    /// A machine whose x counts how often it has entered the state "count".
    [[nodiscard]] static std::string tally(int id) {
        return R"(<obj type="machine" id=")" + std::to_string(id) +
               R"("><st id="idle"/><st id="count"><set obj="-2" par="x" op="+" val="1"/></st></obj>)";
    }

    /// Has `load` write the layout as an export does. Opens the project anew.
    void becomeBuild() {
        project.write("layout.json", "");
        openProject();
    }

    /// Shows a stage with these "obj" elements: initialised, started and drawn, with no time passed.
    void load(std::string_view objects, std::string_view stageAttributes = {}) {
        if (game().player().currentScreen)
            throw std::logic_error("a rig shows one scene");
        const std::string layout = R"(<layout><stages><stg id="1000003" )" + std::string(stageAttributes) + ">" +
                                   std::string(objects) + R"(</stg></stages><screens>
            <scr id="1000001" w="800" h="600"><stg id="1000003"/></scr><scr id="1000002"/></screens></layout>)";
        const bool isBuild = std::filesystem::exists(project / "layout.json");
        project.write(isBuild ? "layout.json" : "layout.xml", isBuild ? jsonMirror(layout) : layout);
        if (!settle())
            throw std::runtime_error("the scene does not load: " + log.errors);
    }
};

} // namespace tessarine::test
