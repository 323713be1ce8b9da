/*
 * Feeds one input to the readers of XML and JSON and uses whatever they accept. The engine's tree
 * is read in every way, changed, written and read back; the editors' tree is only written and read
 * back. An input that is refused is no failure, but a text written here that cannot be read again
 * is one.
 */
#include "common/formats/xml/XmlText.h"
#include "tests/fuzz/targets/Targets.h"
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"

#include <gtest/gtest.h>

#include <array>

namespace tessarine::fuzz {
namespace {

using viewer::GData;

void readEveryWay(const GData& element) {
    std::array<int, 4> color{};
    for (const GData::Attribute& attribute : element.attrs()) {
        const std::string& name = attribute.name;
        // The values do not matter and are dropped: any text must get through every reader,
        // whatever type it was meant for.
        std::ignore = std::tuple(element.getInt(name), element.getInt64(name), element.getUInt64(name),
                                 element.getFloatComma(name), element.getHex(name), element.getIntArray(name),
                                 element.getValueFloat(name), element.getGroupAt(attribute.value));
        element.getHexColor(name, color);
        GData().fromUrlQuery(attribute.value);
    }
    for (const viewer::GDataPtr& child : element.children())
        readEveryWay(*child);
}

/// Scripts choose the paths of saved values.
void setAsScriptsDo(GData& root) {
    // The loop runs over a copy, because setValue() changes the tree whose attributes it would
    // otherwise be walking through.
    const viewer::GDataPtr before = root.copy();
    for (const GData::Attribute& attribute : before->attrs())
        root.setValue(attribute.value, attribute.name);
    viewer::consoleLines().clear();
}

/// What the engine writes, such as a saved game, it must be able to read.
void expectReadBack(const GData& root) {
    const std::string written = root.toXml();
    GData again;
    const viewer::LoadResult result = again.loadFromString(written);
    EXPECT_TRUE(result) << result.error << '\n' << written;
}

void useInEngine(GData& root) {
    readEveryWay(root);
    std::ignore = root.toString();
    setAsScriptsDo(root);
    expectReadBack(root);
}

void useInEditors(std::string_view input) {
    const auto root = parseXml(QByteArray(input.data(), static_cast<int>(input.size())));
    if (!root)
        return;
    const QByteArray written = toXml(*root);
    const auto again = parseXml(written);
    ASSERT_TRUE(again) << written.toStdString();
    EXPECT_TRUE(again->attributes() == root->attributes()) << written.toStdString();
    // Compares only the number of the root's children, not what is in them.
    EXPECT_EQ(again->children().size(), root->children().size());
}

} // namespace

void xml(std::string_view input) {
    if (GData root; root.loadFromString(input))
        useInEngine(root);
    // Runs even if the engine has refused the input, since the editors have a parser of their own.
    useInEditors(input);
}

void json(std::string_view input) {
    if (GData root; viewer::readJsonMirror(input, root))
        useInEngine(root);
}

} // namespace tessarine::fuzz
