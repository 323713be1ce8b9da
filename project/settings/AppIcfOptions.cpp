/*
 * Keeps the options of a project in step with its app.icf file, copies that file to the
 * application folder and prepares the fonts it names for import. One list of keys, visitKeys,
 * serves both reading and writing: it hands each section, key and member to a visitor, and small
 * wrapper types pick the overload for values that need special treatment. The project folder must
 * be set before anything is read or written, which readEditorOptions does. The font functions read
 * the file directly, so they see what was last saved and not unsaved members.
 */
#include "project/settings/AppIcfOptions.h"

#include "common/environment/Folders.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/icf/DebugAccess.h"
#include "project/settings/IniFile.h"

#include <QDebug>
#include <QFileInfo>

namespace tessarine::level {

namespace {

// Inclusive: the keys font_0 to font_10 are looked up.
constexpr int kLastFontNumber = 10;

/// A value that the editor writes for the Viewer and never reads back.
struct Derived {
    QString text;
};
/// The Viewer would take a written 0 as its budget, so 0 removes the key.
struct Budget {
    // A reference into the options object, so that the visitor can change the member through a
    // temporary wrapper. This holds for the other wrappers with references too.
    QString& text;
};
struct Title {
    QString& text;
    // Set when a title is read from the file; null where nobody needs to know.
    bool* isCustom = nullptr;
};
struct DebugSwitch {
    bool& on;
};

// Made for one key that the file is known to have, so an absent key never reaches these overloads
// and its member keeps the default.
struct ReadKey {
    const IniFile& file;
    QString section;
    QString key;
    QString value;

    void operator()(QString& text) const { text = value; }
    void operator()(int& number) const { number = file.getInt(section, key); }
    // Just 1 counts as on; a 2 reads as false.
    void operator()(bool& on) const { on = file.getInt(section, key) == 1; }
    void operator()(const Derived&) const {}
    void operator()(Budget budget) const { budget.text = value; }
    void operator()(DebugSwitch debug) const { debug.on = value == kDebugAccessCode; }
    void operator()(Title title) const {
        // An empty or generic title does not replace the title made from the project name.
        if (value.isEmpty() || value == "Viewer")
            return;
        title.text = value;
        if (title.isCustom)
            *title.isCustom = true;
    }
};

struct WriteKey {
    IniFile& file;
    QString section;
    QString key;

    void operator()(const QString& text) const { file.setValue(section, key, text); }
    // A bool also comes here, by promotion to int, and is written as 1 or 0, which matches how
    // ReadKey reads it.
    void operator()(int number) const { file.setInt(section, key, number); }
    void operator()(const Derived& derived) const { (*this)(derived.text); }
    void operator()(Title title) const { (*this)(title.text); }
    // The file ships with the game, so it holds the code only while debugging is on.
    void operator()(DebugSwitch debug) const { (*this)(QString(debug.on ? kDebugAccessCode : "0")); }
    void operator()(Budget budget) const {
        // An emptied budget is treated like "0".
        if (budget.text.isEmpty() || budget.text == "0")
            file.removeValue(section, key);
        else
            (*this)(budget.text);
    }
};

} // namespace

// A key added here is both read and written. Its member or wrapper type needs an overload in
// ReadKey and in WriteKey, or one of the two calls does not compile.
template <typename Visit>
void AppIcfOptions::visitKeys(Visit visit) {
    // A copy made before the visits begin. That is right for writing, where debugEnabled is
    // settled by then, and has no effect when reading, which ignores derived values.
    const Derived debugFlag{debugEnabled ? "1" : "0"};
    visit("GameMemory", "MB_GRAFICS", Budget{mbGrafics});
    visit("GameMemory", "DYNAMIC_TEXTURES", Budget{dynamicTextures});
    visit("GameTrace", "memorymanager", debugFlag);
    visit("Game", "debug", DebugSwitch{debugEnabled});
    visit("Game", "show_build_date", debugFlag);
    visit("Game", "DebuggerIP", debuggerIP);
    visit("Game", "DebuggerPort", debuggerPort);
    visit("Game", "alignType", alignType);
    visit("Game", "mouseOver", mouseOver);
    visit("Game", "shNextScrProgress", shNextScrProgress);
    // A second copy of the S3E value below. Reading takes the option from S3E alone, so a change
    // made just here in the file is lost at the next write.
    visit("Game", "DispFixRot", Derived{dispFixRot});
    visit("Game", "AppTitle", Title{appTitle});
    visit("Game", "WinTitle", Title{winTitle, &hasCustomTitle});
    visit("S3E", "SysErrorDontStop", sysErrorDontStop);
    visit("S3E", "DispFixRot", dispFixRot);
    visit("S3E", "WinHeight", winHeight);
    visit("S3E", "WinWidth", winWidth);
    visit("Default", "save", defaultSave);
    visit("Default", "cut", defaultCut);
    visit("GameCenter", "Achievements", achievements);
    visit("GameCenter", "Leaderboards", leaderboards);
    visit("GameCenter", "Whispersync", whispersync);
}

void AppIcfOptions::readEditorOptions(const QString& folder, const QString& projectName) {
    // Starting from a fresh object keeps values of the project opened before from showing through
    // where the new file lacks a key.
    AppIcfOptions fresh;
    fresh.projectDir = folder;
    // The application title has no spaces: "My Game" gives "MyGame", while the window title keeps
    // the name as it is.
    fresh.appTitle = QString(projectName).remove(' ');
    fresh.winTitle = projectName;
    *this = fresh;
    if (projectDir.isEmpty())
        return;

    // Must come before the file is opened, so that a project without one gets its values from the
    // template just copied.
    ensureProjectIcf();
    const IniFile file(filePath());
    visitKeys([&](const QString& section, const QString& key, auto&& member) {
        if (const std::optional<QString> value = file.getValue(section, key))
            ReadKey{file, section, key, *value}(member);
    });
}

bool AppIcfOptions::writeEditorOptions(Prompts& prompts) {
    // Without a project folder there is nowhere to write, and the caller gets false without a
    // message.
    if (projectDir.isEmpty())
        return false;
    IniFile file(filePath());
    visitKeys([&](const QString& section, const QString& key, auto&& member) { WriteKey{file, section, key}(member); });
    if (!file.save()) {
        warnFileNotOpen(filePath(), prompts);
        return false;
    }
    // Set after a successful save only, because from then on the file itself holds a window title.
    hasCustomTitle = true;
    return true;
}

void AppIcfOptions::ensureProjectIcf() const {
    // Without the template the project simply has no file until the first write.
    if (!projectDir.isEmpty() && !isStored(filePath()))
        static_cast<void>(copyFile(systemDir() + "defaulticf/app.icf", filePath(), IfExists::Skip));
}

void AppIcfOptions::copyIcfToApplicationDir(const QString& applicationDir) const {
    if (projectDir.isEmpty() || !isStored(filePath()))
        return;
    // The project's file is already in place here, and copying would mean replacing it with
    // itself.
    if (applicationDir == projectDir) {
        qDebug() << "icf already there" << applicationDir << projectDir;
        return;
    }
    const QString copy = applicationDir + "/app.icf";
    const Status copied = copyFile(filePath(), copy, IfExists::Replace, Durability::Derived);
    // Without a copy the game reads the project's own file; one of another project would be in its way.
    if (!copied && QFileInfo::exists(copy))
        qWarning().noquote() << reasonOf(copied);
}

QMap<int, QString> AppIcfOptions::fontFiles() const {
    const IniFile file(filePath());
    // The map is sorted by font number, which importFonts relies on to find the first of several
    // equal files. A font_3 of "arial" gives 3 and "arial.ttf".
    QMap<int, QString> files;
    for (int number = 0; number <= kLastFontNumber; ++number) {
        const QString name = file.getValue("Fonts", QString("font_%1").arg(number)).value_or(QString());
        if (isPlainName(name))
            files.insert(number, name + ".ttf");
    }
    return files;
}

// Returns the path of the resource file, or an empty string when no font was found or the file
// could not be written; only the second case warns. Entries are added to `duplicates`, which is
// not cleared first.
QString AppIcfOptions::importFonts(QMap<int, int>& duplicates, Prompts& prompts, const QString& applicationDir) const {
    const QString folder = projectDir + "/import_res_fonts";
    const QMap<int, QString> files = fontFiles();
    XmlElement root("resources");
    XmlElement& fonts = root.append("fonts");
    for (auto font = files.cbegin(); font != files.cend(); ++font) {
        const QString source = applicationDir + "/res/" + *font;
        // A font that the file names but the application folder lacks gets no entry.
        if (!QFileInfo::exists(source))
            continue;
        // The import itself reports a font that did not arrive.
        if (makeFolder(folder + "/fonts"))
            static_cast<void>(copyFile(source, folder + "/fonts/" + *font, IfExists::Skip));
        // The key lookup gives the lowest number with this file. If 1 and 4 both name "arial.ttf",
        // 4 is recorded as a duplicate of 1; it still gets its own entry below.
        if (const int first = files.key(*font); first != font.key())
            duplicates.insert(font.key(), first);

        XmlElement& entry = fonts.append("fnt");
        entry.setAttribute("id", font.key());
        entry.setAttribute("fntid", font.key());
        entry.setAttribute("use", 1);
        entry.setAttribute("dir", "fonts/");
        entry.setAttribute("src", *font);
        // The name ends at the first dot, so "arial.bold.ttf" is entered as "arial".
        entry.setAttribute("nm", font->section('.', 0, 0));
    }
    // With nothing to import, no resource file is written.
    if (fonts.children().empty())
        return {};

    root.setAttribute("max_int_id", static_cast<int>(fonts.children().size()));
    const QString path = folder + "/imgs.vova";
    if (writeFile(path, toXml(root, {.standaloneNo = true})))
        return path;
    prompts.warn(QObject::tr("Error"), QObject::tr("Resource vova file has not been created.\n%1").arg(path));
    return {};
}

} // namespace tessarine::level
