#pragma once

#include "common/environment/Prompts.h"
#include "common/link/LinkMessage.h"

#include <QObject>

#include <functional>

namespace tessarine {

/// What the hub says of an editor's open project: who else is reading it, so that it must not change, and whether this
/// editor may have it at all.
class ProjectAccess : public QObject {
    Q_OBJECT

public:
    /// An export and a Viewer can read the project at once, and either may end first.
    [[nodiscard]] bool isExporting() const { return m_exporting; }
    [[nodiscard]] bool isPlaying() const { return m_playing; }

    /// True for a message that tells who is reading the project.
    bool accept(const LinkMessage& message);
    /// For a lost hub or another project: nobody will report the end of what was announced.
    void forgetReaders();

    struct UnsavedWork {
        std::function<bool()> exists = [] { return false; };
        std::function<void()> saveElsewhere;
    };
    /// Tells the user that the hub has refused the project, which may be long after it was opened, and offers to save
    /// its changes elsewhere. The caller then closes it.
    static void explainRefusal(Prompts& prompts, const QString& reason, const UnsavedWork& work);

signals:
    /// The readers may be the same as before.
    void readersTold();

private:
    bool m_exporting = false;
    bool m_playing = false;
};

} // namespace tessarine
