/*
 * Turns the live object tree into one HTML page for debugging. showViewerInfo puts the head and
 * the end tags around bodyOf, which goes through the screen's stages and has dump print each
 * object with its children nested inside. For one object, dump joins its current values, the
 * parameters not yet shown, its other parameter groups and its state scripts. Names, parameters
 * and script text go through escaped before they are put among the tags, and new output has to do
 * the same.
 */
#include "viewer/app/debug/ViewerInfo.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/app/Player.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

// The body is left open here and closed in showViewerInfo; scriptOf and argumentOf use the style
// classes.
constexpr const char* kHead = R"(<html><head>
<title>Screen</title>
<meta http-equiv='content-type' content='text/html; charset=windows-1251' />
<style>
body{ font-family: Arial; }
pre  { margin-left:20px;   font-family: Courier; }
.cmd { font-weight: bold;  color: #0000AA }
.sts { font-weight: bold;  color: #008800 }
.st  { color: #008800 }
.go  { color: #005500 }
</style></head><body>
)";

/// The parameters that an object's first line shows already.
constexpr std::string_view kCommonKeys[] = {"id", "x", "y", "z", "w", "h", "sx", "sy", "al", "ang", "type", "nm"};

std::string escaped(std::string_view text) {
    // The ampersand goes first, or it would escape the ampersands that the other two replacements
    // put in.
    return strReplaceAll(strReplaceAll(strReplaceAll(text, "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

std::string attributesOf(const GData& element, std::span<const std::string_view> except = {}) {
    std::string text;
    for (const auto& [name, value] : element.attrs()) {
        if (std::ranges::count(except, name) == 0)
            text += escaped(name + '=' + value + ' ');
    }
    return text;
}

std::string groupsOf(const GData& params) {
    // Starting with these tags keeps them out of the lists; scriptOf prints the st elements.
    std::vector<std::string> done{"obj", "st"};
    std::string text;
    for (const GDataPtr& first : params.children()) {
        if (std::ranges::count(done, first->tag()) > 0)
            continue;
        text += "<UL>";
        // Marks the tag as done and lists all its elements at once, so children a, b, a give one
        // list with both a and then one with b.
        for (const GDataPtr& element : params.findGroup(done.emplace_back(first->tag())))
            text += "<LI> " + escaped(element->tag()) + ": " + attributesOf(*element);
        text += "</UL>";
    }
    return text;
}

std::string argumentOf(const Engine& engine, const GData::Attribute& attribute) {
    const std::string name = escaped(attribute.name);
    std::string value = escaped(attribute.value);
    if (name == "obj") {
        // An id that leads to no object stays as a number, and its key is not set in bold.
        const GObject* target = engine.objects.at(toInt(value));
        if (!target)
            return name + '=' + value + ' ';
        value = escaped(target->getNameOrUnknown());
    } else if (name == "st" || name == "go") {
        value = "<span class='" + name + "'>" + value + "</span>";
    }
    return "<B>" + name + "</B>=" + value + ' ';
}

std::string scriptOf(const GObject& object) {
    std::string text;
    for (const GDataPtr& state : object.params().findGroup("st")) {
        text += "<UL>\n<PRE>\n<span class='sts'>st=" + escaped(state->getStr("id")) + "</span>\n{\n";
        for (const GDataPtr& command : state->children()) {
            text += formatText("   <span class='cmd'>%-5s</span>  { ", escaped(command->tag()).c_str());
            for (const GData::Attribute& attribute : command->attrs())
                text += argumentOf(object.engine(), attribute);
            text += "}\n";
        }
        text += "}\n</PRE>\n</UL>\n";
    }
    return text;
}

void dump(std::string& page, const GObject& object) {
    page += "<UL>\n<LI><B>" + escaped(object.getNameOrUnknown()) + "</B> [" +
            (object.hasParams() ? escaped(object.getParamStr("type")) : "???") + "] \n";
    page += formatText("id=%d state=%d(\"%s\") x=%.0f y=%.0f z=%.0f w=%.0f h=%.0f sx=%.1f sy=%.1f al=%.1f ang=%.0f ",
                       object.id(), object.getState(), escaped(object.getStateName()).c_str(), object.x, object.y,
                       object.z, object.w, object.h, object.sx(), object.sy(), object.alpha(), object.angle);
    page += attributesOf(object.params(), kCommonKeys) + groupsOf(object.params()) + scriptOf(object);
    // The list is still open, so each child's own list is nested in it.
    for (const GObject* child : object.children())
        dump(page, *child);
    page += "</UL>\n";
}

std::string bodyOf(const Player& player) {
    // Without a screen the page is still written, but it has no render info.
    if (!player.currentScreen)
        return "<H1>No screens now</H1>\n";
    std::string body = "<H1>Screen: " + escaped(player.currentScreen->getNameOrUnknown()) + "</H1>\n";
    for (const GObject* stage : player.currentScreen->children()) {
        body += "<H2>Stage: " + escaped(stage->getNameOrUnknown()) + "</H2>\n";
        for (const GObject* object : stage->children())
            dump(body, *object);
        body += "<HR>\n";
    }
    return body + player.engine.images.writeRenderInfo();
}

} // namespace

void showViewerInfo(const Player& player, const std::filesystem::path& folder) {
    const char* name = "viewer_info.html";
    // The charset named in kHead has to match what toLogCodePage returns. The host gets the bare
    // name, without the folder.
    if (writeFile(folder / name, toLogCodePage(kHead + bodyOf(player) + "</body></html>\n"), Durability::Derived))
        player.engine.host.openUrl(name);
}

} // namespace tessarine::viewer
