#pragma once

#include "tests/journeys/losses/FaultyDisk.h"
#include "tests/journeys/losses/SavedItems.h"
#include "tests/journeys/losses/Work.h"

#include <QSet>

#include <random>

namespace tessarine::test {

/// One of several people who work on a split project, each with a computer of their own. Everything is done with the
/// keyboard and the mouse, without a look at what the others do.
class SharedWork : public Work {
public:
    SharedWork(const QString& userName, const QString& projectFile, std::mt19937& random);

    [[nodiscard]] QString folder() const override { return QFileInfo(m_projectFile).path(); }
    [[nodiscard]] QList<int> storedNumbers() const override { return {}; }
    [[nodiscard]] bool open() override;
    /// Asks again for as long as the program has something to finish.
    [[nodiscard]] int quit() const override;

    /// Adds, edits or deletes something, changes the layout, or takes in what the others have done.
    void editAndSave() override;
    void saveAgain() override {}

    /// Adds or deletes a layout. One person at a time does this, so that one is always left.
    void changeLayouts();
    /// False as soon as the disk has killed the program.
    [[nodiscard]] bool isRunning() const { return m_program && !m_disk.hasStruck() && m_program->isRunning(); }

    /// What this person has deleted, with all that lay in it when the question came.
    [[nodiscard]] QSet<int> deletedItems() const;

    [[nodiscard]] FaultyDisk& disk() { return m_disk; }

private:
    [[nodiscard]] int below(int bound) const { return static_cast<int>(m_random() % static_cast<unsigned>(bound)); }
    /// Does what these arguments of xdotool say, after leaving edit mode and turning down whatever is asked.
    void act(const QStringList& gesture) const;
    [[nodiscard]] QStringList clickAt(QPoint point) const;
    /// Chooses a random screen, and goes down into it.
    [[nodiscard]] QStringList rowKeys(int depth) const;
    void moveObject() const;
    void deleteRow();
    /// Answers within a moment, since a command may have found nothing to ask about.
    [[nodiscard]] bool awaitDialog(const QString& title) const;

    QString m_projectFile;
    std::mt19937& m_random;
    FaultyDisk m_disk;
    QString m_window;
    SavedItems m_seen;
};

} // namespace tessarine::test
