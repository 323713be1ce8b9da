#pragma once

#include "tests/support/qt/QtTesting.h"

#include <QColor>
#include <QImage>
#include <QMap>

#include <optional>

namespace tessarine::test {

/// A small game's project on disk, written from scene texts and drawn pictures. The Viewer, Export and the editors
/// take it as they would a designer's. Add what it needs, then `write` it.
class GameProject {
public:
    static constexpr QSize kWindow{800, 600};
    /// Objects take ids below these. The screen at index n has the id `kFirstScreenId + n`.
    static constexpr int kFirstScreenId = 9000;
    static constexpr int kFirstSceneId = 9500;
    static constexpr int kOptionsId = 9900;

    /// Ids begin at 1, and images and sounds share them. The pivot is the centre unless one is given.
    void addImage(int id, const QImage& picture, std::optional<QPoint> pivot = {}) { addFrames(id, {picture}, pivot); }
    /// With several frames, an animation.
    void addFrames(int id, const QList<QImage>& frames, std::optional<QPoint> pivot = {});
    /// Only the opaque pixels of a still image are hit then, not its whole frame.
    void addHitMask(int image) { m_masked << image; }
    void addSound(int id);
    /// An English text row, with the images that are attached to it and the type of each.
    void addText(int id, const QStringList& parts, const QList<int>& images = {}, const QList<int>& types = {});
    /// The first screen is shown first. Its one scene has the window's coordinates unless `sceneAttributes` place it.
    void addScreen(const QString& objects, const QString& sceneAttributes = {});
    /// A second scene over that of the last screen, in the window's coordinates. The first has the id `kFirstSceneId +
    /// n`.
    void addOverlay(const QString& objects) { m_overlays[m_scenes.size() - 1] = objects; }
    /// Objects that every screen has. The options are among them already.
    void addGlobalObjects(const QString& objects) { m_globalObjects += objects; }
    void addFile(const QString& name, const QByteArray& bytes) const { m_folder.write("Game/" + name, bytes); }
    /// A line of "app.icf".
    void configure(const QString& section, const QString& key, const QString& value);
    void write() const;

    [[nodiscard]] QString folder() const { return m_folder / "Game"; }
    [[nodiscard]] QString projectFile() const { return folder() + "/Game.ridova"; }
    [[nodiscard]] QString layoutFile() const { return folder() + "/Game_Tablet_Global_Free.xml"; }

    /// A machine whose state "count" adds 1 to an option and saves, so that `PlayedGame::awaitOption` sees it.
    [[nodiscard]] static QString tally(int id, const QString& option);
    /// Pictures to play with, with a label in the middle.
    [[nodiscard]] static QImage box(QSize size, const QColor& colour, const QString& label = {});
    [[nodiscard]] static QImage disc(int diameter, const QColor& colour, const QString& label = {});

private:
    struct Picture {
        QList<QImage> frames;
        QPoint pivot;
    };

    void writeResources() const;
    void writeTexts() const;
    void writeLayout() const;

    QtTemporaryFolder m_folder;
    QMap<int, Picture> m_pictures{{0, {{box({8, 8}, Qt::white)}, {}}}};
    QList<int> m_masked;
    QList<int> m_sounds;
    QMap<int, QString> m_texts;
    QStringList m_scenes;
    QMap<int, QString> m_overlays;
    QString m_globalObjects;
    QMap<QString, QMap<QString, QString>> m_configuration{
        {"S3E", {{"WinWidth", QString::number(kWindow.width())}, {"WinHeight", QString::number(kWindow.height())}}},
        {"Game", {{"AppTitle", "Game"}, {"mouseOver", "1"}}},
        {"Fonts", {{"font_0", "main"}, {"font_1", "bold"}}}};
};

} // namespace tessarine::test
