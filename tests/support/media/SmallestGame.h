/*
 * Builds in memory a complete small game, as a map from each file's relative path to its contents.
 * The entries refer to one another by name and number: viewer.xml names the project, the project
 * names the layout, the text and the image folder, and the layout's objects point to a text, an
 * image and the second screen. The logo is encoded anew on each call.
 */
#pragma once

#include "tests/support/media/TestFiles.h"

#include <map>
#include <string>

namespace tessarine::test {

/// The files of a game with two screens. The first, in `kFirstScreenColor`, has a red logo at (100, 200), a title
/// around (400, 130) and a button around (400, 430) that leads to the second, in `kSecondScreenColor`.
[[nodiscard]] inline std::map<std::string, std::string> smallestGameFiles() {
    // An id must change wherever it is used. The logo's res="1" leads to img 1, whose fid="1"
    // leads to atl 1, which is pics/logo.png under imgs. The title spans 200 to 600 by 100 to 160,
    // hence its middle at (400, 130).
    return {{"app.icf", "[S3E]\nWinWidth=800\nWinHeight=600\n[Fonts]\nfont_0=main\n"},
            {"viewer.xml", R"(<viewer><default prj="project.ridova" scr="0" lay="0"/></viewer>)"},
            {"project.ridova", R"(<project>
                <settings uid="7" type="0">
                    <resource path="imgs" base_name="imgs"/>
                    <string_resource path="" base_name="text"/>
                </settings>
                <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts>
            </project>)"},
            {"layout.xml", R"(<layout>
                <stages><stg id="3" nm="menu" x="0" y="0" w="800" h="600">
                    <obj id="4" type="image" nm="logo" x="100" y="200" w="64" h="64" res="1"/>
                    <obj id="5" type="text" nm="title" x="200" y="100" w="400" h="60"
                         txtID="0" fn="0" fs="24" fc1="ffffffff"/>
                    <obj id="6" type="button" nm="next" x="300" y="400" w="200" h="60" txt="Next" scr="2"/>
                </stg></stages>
                <screens>
                    <scr id="1" nm="first" w="800" h="600" c="ff203040"><stg id="3"/></scr>
                    <scr id="2" nm="second" w="800" h="600" c="ff008000"/>
                </screens>
            </layout>)"},
            {"text.xml", R"(<p iid="1"><ts><t iid="0" n="title"><l n="en"><c n="0" v="Hello"/></l></t></ts></p>)"},
            {"imgs/imgs.vova", R"(<resources max_int_id="1" max_int_fid="1">
                <files><atlases><atl fid="1" dir="pics/" nm="logo.png" rw="64" rh="64"/></atlases></files>
                <images><img id="1" fid="1" tx="0" ty="0" cw="64" ch="64" px="0" py="0"/></images>
            </resources>)"},
            {"imgs/pics/logo.png", encodePng(filledBitmap(64, 64, {255, 0, 0}))}};
}

// The same digits as the c attribute of scr 1 above; change both together.
inline constexpr std::uint32_t kFirstScreenColor = 0xFF203040;
inline constexpr std::uint32_t kSecondScreenColor = 0xFF008000;

} // namespace tessarine::test
