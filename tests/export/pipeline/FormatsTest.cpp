/*
 * Checks what goes into and out of an export as text: command-line arguments to settings and back,
 * Lua scripts to one bundle, and translations in XML to JSON files. The tests share no state, and
 * those of the settings go through one helper that fixes the layout names. Bundles and JSON are
 * compared as whole byte strings, so even a changed line break fails.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/XmlText.h"
#include "export/pipeline/ExportParams.h"
#include "export/pipeline/layouts/LuaBundler.h"
#include "export/pipeline/texts/TTextsJson.h"
#include "tests/support/qt/Fakes.h"

#include <QJsonDocument>

namespace tessarine::exporting {
namespace {

// Gives every test the same two layouts with "Current" as the current one; the parsed project path
// and `hasOption` are dropped.
ExportParams paramsOf(const QStringList& arguments) {
    return ExportParams::fromMap(ExportArguments::parse(arguments).params, {"Other", "Current"}, "Current");
}

TEST(ExportArguments, AreReadInPairs) {
    // Names and values alternate, so the last name, "path", has no value and vanishes. The later
    // "mode" wins, and "project_path" leaves the map while "Project_path" stays, since case
    // counts.
    const ExportArguments read =
        ExportArguments::parse({"mode", "1", "project_path", "P", "mode", "2", "Project_path", "Q", "path"});
    EXPECT_EQ(read.projectPath, "P");
    EXPECT_EQ(read.params, (QMap<QString, QString>{{"mode", "2"}, {"Project_path", "Q"}}));
    EXPECT_FALSE(read.hasOption || ExportArguments::parse({"JpegQuality", "-1"}).hasOption);
    EXPECT_TRUE(ExportArguments::parse({"project_path", "P", "--fast"}).hasOption);
}

TEST(ExportParams, TakeOnlyExactFlagsAndDecimalNumbers) {
    const ExportSettings settings = paramsOf({"ReleaseMode", "TRUE", "ExpressExport", "true", "platformTypeId", "abc",
                                              "TextureSize", "1024", "CheckedPacksNames", "a//////b/////"})
                                        .settings;
    EXPECT_FALSE(settings.releaseMode);
    EXPECT_TRUE(settings.expressExport);
    EXPECT_TRUE(settings.packResources);
    EXPECT_EQ(settings.platformTypeId, 0);
    EXPECT_EQ(settings.textureSize, QSize(1024, 1024));
    // Five slashes separate two names: of the six after "a" the sixth is left over and begins
    // "/b", and the five at the end leave an empty name.
    EXPECT_EQ(settings.checkedPackNames, (QStringList{"a", "/b", ""}));
    EXPECT_EQ(paramsOf({"CheckedPacksNames", ""}).settings.checkedPackNames, QStringList());
    EXPECT_EQ(settings.checkedLayoutNames, QStringList{"Current"});
    EXPECT_EQ(paramsOf({"exportFromAssetComposer", "true"}).settings.checkedLayoutNames,
              (QStringList{"Other", "Current"}));
}

TEST(ExportParams, SurviveTheCommandLine) {
    const ExportParams params{
        .settings = {.exportRoot = "/out put", .releaseMode = false, .checkedLayoutNames = {"a", "b"}},
        .launchScriptAfterwards = true};
    const QStringList arguments = params.toArguments("P");
    const ExportParams read = paramsOf(arguments);
    EXPECT_EQ(read.toArguments("P"), arguments);
    // Neither name is among the helper's layouts, yet both come back: reading does not check names
    // against the project.
    EXPECT_EQ(read.settings.checkedLayoutNames, params.settings.checkedLayoutNames);
    EXPECT_TRUE(read.settings.checkedPackNames.isEmpty());
    EXPECT_TRUE(read.launchScriptAfterwards);
}

TEST(LuaBundler, KeepsTheCodeAndResolvesNames) {
    // A script's kept lines end with one blank line, and a script with none adds nothing. A block
    // comment closes only at its own level, so "]]" does not end "--[==[", and "---[[" comments
    // out just its line. "--[[" inside a string or a line comment opens nothing.
    const struct {
        const char* script;
        const char* bundle;
        // Set where an ID(...) is malformed or its name unknown; the whole script is then left
        // out, even its good first line.
        bool warns = false;
    } cases[] = {
        {"-- note\n\n  \nlocal l = require \"lib\"\n", ""},
        {"\xEF\xBB\xBF"
         "a()\r\n",
         "a()\n\n"},
        {"a() -- why\n--## End script.\nb()", "a() -- why\n\n"},
        {"a() --[[ one\ntwo\n]] b(t[u[1]])\n--[[\nrequire \"lib\" ]]\nc()", "a() \n b(t[u[1]])\nc()\n\n"},
        {"a(--[[x]]t[u[1]])\n--[[ only ]]\n--[[a]] b() --[[c]]", "a(t[u[1]])\n--[[a]] b() --[[c]]\n\n"},
        {"---[[ on\na()\n--]]\nb() -- see --[[\nc('--[[')", "a()\nb() -- see --[[\nc('--[[')\n\n"},
        {"--[==[\n]] x\n]==] a()", " a()\n\n"},
        {"f(ID(\"a long name\"), ID(\"b\"), ID(\"b\"))\ns = '\xEF\xF0'", "f(17, 4, 4)\ns = '\xEF\xF0'\n\n"},
        {"a()\nf(ID(\"b\" ))", "", true},
        {"a()\nf(ID(\"b))", "", true},
        {"a()\nf(ID(\"nobody\"))", "", true},
    };
    level::NameDictionary names;
    names.addPairNameIdToDictionary("a long name", 17);
    names.addPairNameIdToDictionary("b", 4);
    for (const auto& [script, bundle, warns] : cases) {
        // New for each case, so that a warning counts only against its own script.
        test::RecordingPrompts prompts;
        LuaBundler bundler(names, prompts);
        bundler.appendLuaScript(script);
        EXPECT_EQ(bundler.bundle(), QByteArray(bundle)) << script;
        EXPECT_EQ(!prompts.shown.empty(), warns) << script;
    }
}

TEST(TTextsJson, WritesAnIndexAndValidTranslations) {
    const auto document = parseXml(R"(<p><ls><l n="en" e="1"/><l n="ru" e="0"/><l n="de" e="1"/></ls><ts>
        <t iid="1" rid="5,6" tps="0,1" systid="9">
            <l n="en" r="7"><c n="0" v="a &quot;b\&quot; %1"/><c n="3" v="unused"/><c n="4" v="x&#10;y\nz\q\\"/></l>
            <l n="ru"><c n="0" v="off"/></l></t>
        <t iid="2" rid="5"><l n="en"><c n="3" v="unused"/></l></t>
        <t iid="3" t="url"><l n="google"><c v="g%20"/></l><l n="default"><c v="d&quot;"/></l><l n="amazon"><c v="a"/></l>
            <l n="none"/></t>
        <t iid="4"><l n="en"><c n="1" v="end\"/></l></t></ts></p>)");
    const QMap<QString, QByteArray> files = TTextsJson(*document).files("text");

    // "ru" is switched off and gets no file despite its text; "de" is on and gets one without any
    // text.
    EXPECT_EQ(files.keys(), (QStringList{"text.json", "text_de.json", "text_en.json"}));
    EXPECT_EQ(files["text.json"],
              R"({ "ver":1,"langs":[{"lang":"en","name":"text_en"},{"lang":"de","name":"text_de"}],"platform":[)"
              R"({"name":"amazon","urls":[{"id":3,"url":"a"}]},{"name":"google","urls":[{"id":3,"url":"g%20"}]},)"
              R"({"name":"default","urls":[{"id":3,"url":"d\""}]}],)"
              R"("textInfo":[{"id":1,"res":"5,6","resTypes":"0,1","sysID":9}]})");
    EXPECT_EQ(files["text_de.json"], R"({"translates":[]})");
    // Quotes become &quot; here but \" in URLs. A backslash before a quote is dropped, \n is kept,
    // and other single backslashes are doubled, so "end\" cannot swallow the closing quote. Text 2
    // has only the unwritten n="3" and so no entry.
    EXPECT_EQ(
        files["text_en.json"],
        R"({"translates":[{"id":1,"w":"a &quot;b&quot; %1","s3":"x\ny\nz\\q\\","v":"7"},{"id":4,"s1":"end\\"}]})");
    for (const QByteArray& file : files)
        EXPECT_TRUE(QJsonDocument::fromJson(file).isObject());
}

} // namespace
} // namespace tessarine::exporting
