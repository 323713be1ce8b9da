#pragma once

#include "tests/support/playing/PlayedGame.h"
#include "viewer/base/GData.h"

namespace tessarine::test {

/// A game of "samples/", in which a test finds the objects and their looks by name.
class ShippedSample {
public:
    explicit ShippedSample(const QString& name);

    /// A folder that plays the build of the sample, with one setting of its layout changed. The project is gone by
    /// then.
    [[nodiscard]] QString exportBuild(PlayedGame& game, const QByteArray& setting = {},
                                      const QByteArray& changed = {}) const;

    /// The parameters of an object.
    [[nodiscard]] const viewer::GData& object(const std::string& name) const;
    [[nodiscard]] QString idOf(const std::string& name) const;
    [[nodiscard]] QString textIdOf(const QString& name) const;
    /// Where an object's pivot is on the screen.
    [[nodiscard]] QPoint placeOf(const std::string& name) const;
    /// An opaque point of an object's picture on the screen, as near to its pivot as can be.
    [[nodiscard]] QPoint spotOn(const std::string& name) const;
    /// The objects of one type.
    [[nodiscard]] std::vector<std::string> namesOf(const std::string& type) const;
    /// A colour of an object's picture, at this distance from its pivot.
    [[nodiscard]] QColor colourOf(const std::string& name, QPoint from) const;
    /// Whether a picture of the game has that colour there.
    [[nodiscard]] bool isShown(const QImage& picture, const std::string& name, QPoint from) const;

private:
    struct Picture {
        QImage image;
        QPoint pivot;
    };
    struct Placed {
        viewer::GDataPtr params;
        QPoint place;
    };

    void collect(const viewer::GData& parent, QPoint origin);
    [[nodiscard]] const Placed& find(const std::string& name) const;
    [[nodiscard]] Picture pictureOf(const std::string& name) const;

    QString m_name;
    QString m_folder;
    std::map<std::string, Placed> m_objects;
    viewer::GData m_resources;
};

} // namespace tessarine::test
