#pragma once

#include "tests/support/programs/Installation.h"

#include <QColor>

namespace tessarine::test {

/// A player at the real Viewer, on a screen and in a home of their own. Points are pixels of the game's window.
///
/// With TESSARINE_PICTURES set to a folder, `keepPicture` leaves what the player saw there.
class PlayedGame {
public:
    /// Exports a project with the real Export and gives a folder that plays the build; empty when that fails.
    [[nodiscard]] QString exportBuild(const QString& projectFile, const QStringList& settings = {});
    /// Starts the Viewer in a project's or a build's folder and waits for its window. The game may still be loading:
    /// wait for a colour before the first click.
    [[nodiscard]] bool start(const QString& folder, const QStringList& arguments = {});
    /// Opens a project in the real LevelComposer and presses F5.
    [[nodiscard]] bool startFromEditor(const QString& projectFile);
    /// The two halves of that. The first gives the editor's window once it has joined the hub; empty when it does not.
    [[nodiscard]] QString openInEditor(const QString& projectFile);
    [[nodiscard]] bool pressPlayInEditor();
    /// Ends a game that `start` began. False unless it ends well and has reported no error.
    [[nodiscard]] bool quit();

    void click(QPoint point) const { display.click(m_window, point); }
    void moveTo(QPoint point) const;
    void press(QPoint point) const;
    void release(QPoint point) const;
    /// Presses at the first point, passes through the others and lets go at the last.
    void drag(const QList<QPoint>& path) const;
    /// The same in one quick stroke, straight from point to point.
    void sweep(const QList<QPoint>& path) const;

    [[nodiscard]] QImage picture() const { return display.screenshot(m_window); }
    [[nodiscard]] bool awaitPicture(const std::function<bool(const QImage&)>& isRight) const;
    [[nodiscard]] bool awaitColour(QPoint point, const QColor& colour) const;
    void keepPicture(const QString& name) const;
    /// Allows for what texture compression does to a colour.
    [[nodiscard]] static bool isNear(const QColor& seen, const QColor& wanted);

    /// A value of the saved options, such as "p0.name"; empty when it is not there.
    [[nodiscard]] QString option(const QString& path) const;
    [[nodiscard]] bool awaitOption(const QString& path, const QString& value) const;
    /// Empty until the game has saved.
    [[nodiscard]] QString optionsFile() const;
    /// What the Viewer that `start` began has printed.
    [[nodiscard]] QString output() const { return m_viewer ? m_viewer->output() : QString(); }
    [[nodiscard]] const QString& window() const { return m_window; }

    const Display display{{1280, 900}};
    Installation installation{&display};

private:
    [[nodiscard]] bool awaitViewer();
    void pointer(QPoint point, const QStringList& then) const;
    /// Says what can be said of a game that does not do what it should.
    void reportState() const;

    QtTemporaryFolder m_builds;
    int m_buildCount = 0;
    RunningProgram* m_viewer = nullptr;
    QString m_window;
};

} // namespace tessarine::test
