/*
 * Derives project variants from one set of files held in a map: the texts are edited first, then
 * the layout is split as the storage type demands, then the rest is written out, with the logo in
 * a pack if wanted. The coin script is a ready value for `objects`. Its machine counts clicks in
 * `n`: after 1 and 2 it returns to idle, at 3 the test `n < 3` fails and screen 2 opens.
 */
#pragma once

#include "common/formats/ResourcePack.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/SmallestGame.h"
#include "viewer/base/Text.h"

namespace tessarine::test {

/// The game of `smallestGameFiles`, stored in any way that a project can be.
struct SmallestGame {
    static constexpr int kFirstScreen = 1;
    static constexpr int kSecondScreen = 2;
    static constexpr auto kBackground = viewer::IGColor::fromArgb(kFirstScreenColor);
    static constexpr auto kSecondBackground = viewer::IGColor::fromArgb(kSecondScreenColor);
    static constexpr viewer::IGColor kLogo{255, 0, 0};

    /// The project's "type".
    int storage = 0;
    bool packed = false;
    /// More "obj" elements for the first screen, with ids from 10 to 99.
    std::string objects;

    void writeTo(const TemporaryFolder& folder) const {
        using viewer::strReplaceAll;
        std::map<std::string, std::string> files = smallestGameFiles();
        std::string& project = files["project.ridova"];
        project = strReplaceAll(project, R"(uid="7" type="0")", viewer::formatText(R"(uid="99" type="%d")", storage));
        project = strReplaceAll(project, "</project>",
                                R"(<folders><fld><scr id="1"/></fld><scr id="2"/></folders></project>)");
        files["layout.xml"] = strReplaceAll(files["layout.xml"], "</stg>", objects + "</stg>");
        files["text.xml"] = strReplaceAll(files["text.xml"], "</t>", R"(<l n="de"><c n="0" v="Hallo"/></l></t>)");
        // Comes after the insertions above, so that the scene file cut from the layout already
        // holds `objects`.
        if (storage != 0)
            split(files);
        // Extracting takes the logo out of the map, so the loop below does not write it as a loose
        // file too.
        const std::string logo = packed ? files.extract("imgs/pics/logo.png").mapped() : "";
        for (const auto& [name, bytes] : files)
            folder.write(name, bytes);
        if (packed) {
            ResourcePackWriter pack(folder / "imgs/res.dat", 1);
            (void)pack.add(1, logo);
            (void)pack.commit();
        }
    }

private:
    void split(std::map<std::string, std::string>& files) const {
        const std::string layout = files.extract("layout.xml").mapped();
        // Copies from the first `start` through the next `end`, both included. A `start` that does
        // not occur makes `substr` throw.
        const auto cut = [&](std::string_view start, std::string_view end) {
            const std::size_t from = layout.find(start);
            return layout.substr(from, layout.find(end, from) + end.size() - from);
        };
        files[storage == 1 ? "scenes/3.scene" : "scenes_main/3.scene"] = cut("<stg ", "</stg>");
        if (storage == 3) {
            files["screens_main/1.screen"] = cut(R"(<scr id="1")", "</scr>");
            files["screens_main/2.screen"] = cut(R"(<scr id="2")", "/>");
        } else {
            // The whole layout was taken out of the map above, so here the file comes back with
            // the screens alone; type 3 has no layout file.
            files["layout.xml"] = cut("<screens>", "</screens>");
        }
    }
};

/// A coin with the image 1 at (500, 250). It rises and fades when clicked and tells the machine 20; the third opens the
/// second screen.
inline constexpr const char* kCoinScript = R"(
    <obj id="12" type="machine" nm="coin" x="500" y="250" res="1">
        <st id="idle"><click go="take"/></st>
        <st id="take">
            <play snd="7"/>
            <set obj="-2" par="n" op="+" val="1"/>
            <set obj="20" st="inc"/>
            <move dy="-80" al="0" tm="400" go="check"/>
        </st>
        <st id="check"><if par="n" op="&lt;" val="3" go="again"/><init scr="2"/></st>
        <st id="again"><init y="250" al="1" go="idle"/></st>
    </obj>
    <obj id="20" type="machine" x="0" y="0" res="1">
        <st id="idle"/><st id="inc"><set obj="-2" par="x" op="+" val="100"/></st>
    </obj>)";

} // namespace tessarine::test
