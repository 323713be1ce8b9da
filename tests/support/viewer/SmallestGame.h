/*
 * Writes a small project straight to a folder, one file after another: settings, texts, images and
 * layout. `storage` decides how stage and screens are spread over files, and `packed` whether the
 * logo is a loose file or an entry of a pack. The ids tie the files together: the button opens
 * screen 2, the title shows text 0, and the logo draws image 1. The coin script can be given as
 * `objects`, and its ids 12 and 20 stay clear of those used here.
 */
#pragma once

#include "common/formats/ResourcePack.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/TestFiles.h"

namespace tessarine::test {

/// A whole project: a first screen with a red logo, a title and a button, which opens a green second screen.
struct SmallestGame {
    static constexpr int kFirstScreen = 1;
    static constexpr int kSecondScreen = 2;
    static constexpr viewer::IGColor kBackground{32, 48, 64};
    static constexpr viewer::IGColor kSecondBackground{0, 128, 0};
    static constexpr viewer::IGColor kLogo{255, 0, 0};

    /// The project's "type".
    int storage = 0;
    bool packed = false;
    /// More "obj" elements for the first screen, with ids from 10 to 99.
    std::string objects;

    // Files are added and none is removed, so a second call with another `storage` leaves the
    // former scene and screen files beside the new ones.
    void writeTo(const TemporaryFolder& folder) const {
        folder.write("app.icf", "[S3E]\nWinWidth=800\nWinHeight=600\n[Fonts]\nfont_0=main\n");
        folder.write("viewer.xml", R"(<viewer><default prj="project.ridova" scr="0" lay="0"/></viewer>)");
        folder.write("project.ridova", R"(<project><settings uid="99" type=")" + std::to_string(storage) + R"(">
            <resource path="imgs" base_name="imgs"/><string_resource path="" base_name="text"/></settings>
            <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts>
            <folders><fld><scr id="1"/></fld><scr id="2"/></folders></project>)");
        folder.write("text.xml", R"(<p iid="1"><ts><t iid="0" n="title"><l n="en"><c n="0" v="Hello"/></l>
            <l n="de"><c n="0" v="Hallo"/></l></t></ts></p>)");
        writeImages(folder);
        writeLayout(folder);
    }

private:
    void writeImages(const TemporaryFolder& folder) const {
        // The same description serves both forms: it gives the picture's folder and name, and the
        // `fid` 1 under which the pack holds it.
        folder.write("imgs/imgs.vova", R"(<resources max_int_id="1" max_int_fid="1">
            <files><atlases><atl fid="1" dir="pics/" nm="logo.png" rw="64" rh="64"/></atlases></files>
            <images><img id="1" fid="1" tx="0" ty="0" cw="64" ch="64" px="0" py="0"/></images></resources>)");
        const std::string png = encodePng(filledBitmap(64, 64, kLogo));
        if (!packed) {
            folder.write("imgs/pics/logo.png", png);
            return;
        }
        ResourcePackWriter pack(folder / "imgs/res.dat", 1);
        (void)pack.add(1, png);
        (void)pack.commit();
    }

    // Type 0 puts everything into one layout. Type 1 moves the stage to `scenes`, any other type
    // to `scenes_main`. Type 3 gives each screen a file of its own as well and writes no layout;
    // the others keep a layout with the screens alone.
    void writeLayout(const TemporaryFolder& folder) const {
        const std::string stage = R"(<stg id="3" nm="menu" x="0" y="0" w="800" h="600">
            <obj id="4" type="image" nm="logo" x="100" y="200" w="64" h="64" res="1"/>
            <obj id="5" type="text" nm="title" x="200" y="100" w="400" h="60" txtID="0" fn="0" fs="24" fc1="ffffffff"/>
            <obj id="6" type="button" nm="next" x="300" y="400" w="200" h="60" txt="Next" scr="2"/>)" + objects + "</stg>";
        // The colours here and in the next line have to agree with the constants: hex 20, 30, 40
        // is 32, 48, 64, and 00, 80, 00 is 0, 128, 0.
        const std::string first = R"(<scr id="1" nm="first" w="800" h="600" c="ff203040"><stg id="3"/></scr>)";
        const std::string second = R"(<scr id="2" nm="second" w="800" h="600" c="ff008000"/>)";
        const std::string screens = "<screens>" + first + second + "</screens>";
        if (storage == 0) {
            folder.write("layout.xml", "<layout><stages>" + stage + "</stages>" + screens + "</layout>");
            return;
        }
        folder.write(storage == 1 ? "scenes/3.scene" : "scenes_main/3.scene", stage);
        if (storage == 3) {
            folder.write("screens_main/1.screen", first);
            folder.write("screens_main/2.screen", second);
        } else {
            folder.write("layout.xml", screens);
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
