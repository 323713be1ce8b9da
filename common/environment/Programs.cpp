/*
 * Derives the names of the programs, their files and their settings stores from a `Program` and a
 * build suffix, and sets up the application object to match.
 */
#include "common/environment/Programs.h"

#include "common/environment/Scripts.h"
#include "common/files/qt/ConfinedQt.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QTextCodec>

#include <clocale>

namespace tessarine {

QString toolkitVersion() {
    return TESSARINE_VERSION;
}

QString programName(Program program) {
    switch (program) {
    case Program::LevelComposer:
        return "LevelComposer";
    case Program::AssetComposer:
        return "AssetComposer";
    case Program::TextComposer:
        return "TextComposer";
    case Program::EditorHub:
        return "EditorHub";
    case Program::Export:
        return "Export";
    case Program::Viewer:
        return "viewer";
    }
    // Reached only by a value that is no enumerator.
    return {};
}

QString programFileName(Program program, const QString& buildSuffix) {
    return programName(program) + buildSuffix + kProgramSuffix;
}

QString programFolder() {
    return QCoreApplication::applicationDirPath();
}

QString buildSuffixOf(const QString& programPath) {
    // `baseName` ends at the first dot, so an extension never gets into the suffix:
    // "LevelComposer_beta.exe" gives "_beta". With several underscores the last one counts.
    const QString name = QFileInfo(programPath).baseName();
    const int underscore = name.lastIndexOf('_');
    return underscore < 0 ? QString() : name.mid(underscore);
}

QString getAppNameSuffix() {
    // Needs a living application object, which is where Qt gets the path from.
    return buildSuffixOf(QCoreApplication::applicationFilePath());
}

std::unique_ptr<QSettings> openSettings(Program program, const QString& buildSuffix) {
    // The suffix becomes part of the application name, so "LevelComposer" and "LevelComposer_beta"
    // are two separate stores.
    return std::make_unique<QSettings>(kOrganisationName, programName(program) + buildSuffix);
}

void introduceProgram(Program program) {
    confineQt();
    QCoreApplication::setOrganizationName(kOrganisationName);
    QCoreApplication::setOrganizationDomain(kOrganisationDomain);
    // Set without the build suffix: a `QSettings` constructed without names would be shared by all
    // builds, unlike one from `openSettings`.
    QCoreApplication::setApplicationName(programName(program));
    QCoreApplication::setApplicationVersion(toolkitVersion());
    QTextCodec::setCodecForLocale(QTextCodec::codecForName("UTF-8"));
    // Qt has just taken over the user's locale, which would put decimal commas into what C libraries print.
    std::setlocale(LC_NUMERIC, "C");
}

} // namespace tessarine
