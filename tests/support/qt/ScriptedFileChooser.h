#pragma once

#include "common/environment/FileChooser.h"

#include <utility>

namespace tessarine::test {

/// Answers each file dialog with the next of `answers`, and cancels it when there is none.
struct ScriptedFileChooser : FileChooser {
    QStringList answers;

    QString openFile(const QString&, const QString&, const QString&) override { return next(); }
    QStringList openFiles(const QString&, const QString&, const QString&) override {
        return std::exchange(answers, {});
    }
    QString saveFile(const QString&, const QString&, const QString&) override { return next(); }
    QString folder(const QString&, const QString&) override { return next(); }

private:
    QString next() { return answers.isEmpty() ? QString() : answers.takeFirst(); }
};

} // namespace tessarine::test
