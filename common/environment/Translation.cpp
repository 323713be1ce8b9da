/*
 * Finds the translation file for a program and installs it in the application, replacing the one
 * before. Its translator falls back to a catch-all context.
 */
#include "common/environment/Translation.h"

#include <QCoreApplication>
#include <QDebug>
#include <QDir>
#include <QPointer>
#include <QTranslator>

namespace tessarine {

namespace {

constexpr char kEveryContext[] = "*";

class Translator : public QTranslator {
public:
    using QTranslator::QTranslator;

    QString translate(const char* context, const char* text, const char* disambiguation, int count) const override {
        // A null string means that the context has no entry; only then is the catch-all asked.
        const QString own = QTranslator::translate(context, text, disambiguation, count);
        return own.isNull() ? QTranslator::translate(kEveryContext, text, disambiguation, count) : own;
    }
};

QStringList scanTranslations(const QDir& folder, const QString& prefix) {
    QStringList names;
    // `QDir` sorts by name unless told otherwise, which makes the first entry the same on each
    // run.
    for (const QFileInfo& file : folder.entryInfoList(QDir::Files)) {
        if (file.suffix() == "qm" && file.baseName().contains(prefix))
            names << file.baseName();
    }
    qDebug() << "translations" << names;
    return names;
}

} // namespace

QString chosenTranslation(Program program, const QString& programDir) {
    const QDir folder(programDir + "/translations");
    const QString prefix = programName(program) + '_';
    const QStringList translations = scanTranslations(folder, prefix);
    QString name = openSettings(Program::LevelComposer, getAppNameSuffix())->value("editor_current_lang").toString();
    // The setting holds a file name of LevelComposer's, so "LevelComposer_de" has to become
    // "TextComposer_de" for TextComposer.
    name.replace(programName(Program::LevelComposer) + '_', prefix);
    return folder.filePath(translations.isEmpty() || translations.contains(name) ? name : translations.front());
}

void loadTranslation(const QString& path) {
    // The application owns the translator and may delete it first; the `QPointer` is null then,
    // and the next line does nothing. Otherwise the deletion also uninstalls the old translator.
    static QPointer<Translator> translator;
    delete translator;
    translator = new Translator(QCoreApplication::instance());
    if (translator->load(path))
        QCoreApplication::installTranslator(translator);
}

QString localised(const QString& text) {
    return text.isEmpty() ? text : QCoreApplication::translate(kEveryContext, text.toUtf8());
}

} // namespace tessarine
