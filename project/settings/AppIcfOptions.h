#pragma once

#include "common/environment/Programs.h"
#include "common/environment/Prompts.h"

#include <QMap>

namespace tessarine::level {

/// The values of a project's "app.icf" that the editor's option pages change. The rest of the file is left alone.
class AppIcfOptions {
public:
    /// Replaces every value by that of the project in `folder`. A project without the file gets the template.
    void readEditorOptions(const QString& folder, const QString& projectName);
    /// Warns and gives false when the file cannot be written.
    bool writeEditorOptions(Prompts& prompts);

    void ensureProjectIcf() const;
    /// Puts the project's file where a Viewer started from the editor's folder finds it.
    void copyIcfToApplicationDir(const QString& applicationDir = programFolder()) const;

    /// Copies the fonts that the file names into a folder of the project and lists them there as a resource base,
    /// ready to be imported. Gives the path of that list; empty when there is no font, and after a failure.
    /// `duplicates` gets, for each font number that repeats an earlier file, the first number of that file.
    [[nodiscard]] QString importFonts(QMap<int, int>& duplicates, Prompts& prompts,
                                      const QString& applicationDir = programFolder()) const;

    /// The file names, in "res" beside the programs, of the fonts that the file names, by font number.
    [[nodiscard]] QMap<int, QString> fontFiles() const;
    [[nodiscard]] QString filePath() const { return projectDir + "/app.icf"; }

    QString projectDir;
    /// "0" or empty leaves the choice to the Viewer.
    QString mbGrafics = "0";
    QString dynamicTextures = "0";
    bool debugEnabled = false;
    QString debuggerIP = "127.0.0.1";
    int debuggerPort = 5322;
    bool sysErrorDontStop = false;
    // Every option is written into a file that lacks it, so these begin as the Viewer takes a missing key.
    int alignType = 1;
    bool defaultSave = true;
    bool defaultCut = true;
    int winWidth = 1024;
    int winHeight = 768;
    bool mouseOver = false;
    bool shNextScrProgress = false;
    bool achievements = false;
    bool leaderboards = false;
    bool whispersync = false;
    /// The file gives a window title of its own, so the game's data folder is named after `appTitle`.
    bool hasCustomTitle = false;
    QString dispFixRot = "Landscape";
    QString appTitle;
    QString winTitle;

private:
    template <typename Visit>
    void visitKeys(Visit visit);
};

} // namespace tessarine::level
