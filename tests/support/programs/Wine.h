#pragma once

#include <QProcessEnvironment>
#include <QString>

namespace tessarine::test {

/// A Windows of their own for the programs of one installation. With TESSARINE_WINDOWS_PROGRAMS set to the folder of
/// the programs for Windows, the tests start those in Wine, and this system's where that folder has none. WINEPREFIX
/// names the prefix whose system files are shared.
class Wine {
public:
    /// The folder that TESSARINE_WINDOWS_PROGRAMS names; empty when this system's own programs are tested.
    [[nodiscard]] static QString programs();

    /// Makes a prefix in `folder` and has `environment` name it.
    Wine(QString folder, QProcessEnvironment& environment);
    /// Ends every program of the prefix.
    ~Wine();

    /// What is in the files of `folder`, each named after a program, becomes the programs' settings.
    void takeSettings(const QString& folder) const;
    /// A path of this system as the programs under test know it. Anything else stays as it is.
    [[nodiscard]] static QString pathFor(const QString& argument);

    [[nodiscard]] QList<qint64> processesOf(const QString& programName) const;

private:
    void run(const QString& tool, const QStringList& arguments) const;

    QString m_folder;
    QProcessEnvironment& m_environment;
};

} // namespace tessarine::test
