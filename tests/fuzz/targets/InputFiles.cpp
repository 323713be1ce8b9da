/*
 * Builds the files of a test project from one fuzz input. The input is a row of pieces that are
 * matched to file names by position alone, and what remains is handed back so that a caller can go
 * on cutting. writeProject() lays down fixed resources first and then lets the input supply the
 * files that refer to them.
 */
#include "tests/fuzz/targets/InputFiles.h"

#include "tests/support/media/TestFiles.h"

#include <algorithm>
#include <string>

namespace tessarine::fuzz {
namespace {

// The newline belongs to the separator, but the one before it stays with the piece: "ab", newline,
// separator, "cd" gives "ab" with its newline, and then "cd".
constexpr std::string_view kSeparator = "=====\n";

constexpr std::string_view kProjectFile = R"(<project><settings uid="999" type="0">
    <resource base_name="art" path="" rp="1"/><string_resource base_name="text" path="" rp="1"/></settings>
    <layouts><layout id="1" nm="main" file="layout.xml" w="800" h="600"/></layouts>
    <folders><scr id="1"/></folders></project>)";

/// The images 1 and 3, the animation 2 and the sound 4.
constexpr std::string_view kResourceIndex = R"(<resources max_int_id="9" max_int_fid="9"><images>
    <img id="1" fid="1" src="a.png" cw="16" ch="16" px="8" py="8"/>
    <img id="3" fid="1" src="a.png" cw="16" ch="8"><shapes><shape r="4"/><shape v="0,0,9,0,0,7"/></shapes></img></images>
    <animations><animation id="2" fps="30" loop="1"><img fid="1" cw="8" ch="8"/><img fid="1" cw="4" ch="4"/></animation>
    </animations><sounds><snd id="4" fid="2" src="a.ogg"/></sounds>
    <files><atlases><atl fid="1" nm="a.png" rw="16" rh="16"/></atlases></files></resources>)";

constexpr std::string_view kTexts = R"(<p iid="2"><ts>
    <t iid="1" n="a" d="text/" rid="1" tps="0"><l n="en"><c n="0" v="One two|three"/></l></t></ts></p>)";

} // namespace

std::string_view writeFiles(const test::TemporaryFolder& folder, std::string_view input,
                            std::initializer_list<InputFile> files) {
    for (const InputFile& file : files) {
        // Without a separator find() gives npos, and the piece is all that is left.
        const std::string_view piece = input.substr(0, input.find(kSeparator));
        // The last piece has no separator behind it. For a rest of 2 bytes the sum is 8, and the
        // minimum keeps the cut within the view.
        input.remove_prefix(std::min(piece.size() + kSeparator.size(), input.size()));
        // When the piece and the fallback are both empty, the file is not written at all, so
        // readers also meet a missing file.
        if (const std::string_view bytes = piece.empty() ? file.fallback : piece; !bytes.empty())
            folder.write(file.name, bytes);
    }
    return input;
}

std::string_view writeProject(const test::TemporaryFolder& folder, std::string_view input) {
    // Encoded once per process, as the picture is the same for all inputs.
    static const std::string picture = test::encodePng(test::filledBitmap(16, 16, viewer::kWhite));
    folder.write("a.png", picture);
    folder.write("art.vova", kResourceIndex);
    folder.write("text.xml", kTexts);
    // The order of this list is the format of the seeds. Changing it would give the pieces of
    // existing seeds to other files; an input of a single piece sets just the layout.
    return writeFiles(folder, input,
                      {{"layout.xml"},
                       {"project.ridova", kProjectFile},
                       {"viewer.xml", R"(<viewer><default prj="project.ridova" scr="0"/></viewer>)"},
                       {"screens_main/1.screen"},
                       {"scenes_main/3.scene"}});
}

} // namespace tessarine::fuzz
