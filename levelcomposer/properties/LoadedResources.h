#pragma once

#include "common/files/qt/FileStamp.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/resources/ProjectResources.h"

#include <QIcon>
#include <QPixmap>

namespace tessarine::level {

/// The project's resources and texts as the panels and the scene view show them: by name, and with their pictures.
/// A picture is read when it is first asked for.
class LoadedResources : public QObject {
    Q_OBJECT

public:
    struct Picture {
        /// The content alone; null when the record or its file is missing.
        QPixmap pixmap;
        QPoint pivot;
        /// The file's, as it was read.
        FileStamp version;
    };

    struct Entry {
        int id = 0;
        QString name;
    };

    /// `bases` outlives this.
    explicit LoadedResources(const ProjectResources& bases) : m_bases(bases) {}

    [[nodiscard]] const ProjectResources& bases() const { return m_bases; }
    /// Call it whenever a base was read anew, and when the project closes.
    void reloaded();
    /// Lets go of the pictures that another program has painted over since they were read.
    void dropRepainted();

    /// Nothing when there is no such resource or text. A font is named by its font id.
    [[nodiscard]] std::optional<QString> nameOf(ReferenceKind kind, int id) const;
    /// Sorted by name.
    [[nodiscard]] QList<Entry> entriesOf(ReferenceKind kind) const;
    [[nodiscard]] QIcon iconOf(ReferenceKind kind, int id);

    [[nodiscard]] Picture picture(int id);
    /// Another screen is shown: lets go of the pictures that the one before did not ask for.
    void screenChanged();

signals:
    void changed();

private:
    [[nodiscard]] Picture loadPicture(int id) const;

    const ProjectResources& m_bases;
    QHash<int, Picture> m_pictures;
    QHash<int, Picture> m_formerPictures;
};

} // namespace tessarine::level
