/*
 * Fixes the bytes of three kinds of drag. streamOf() builds the expected stream value by value,
 * and the tests compare it with what encodeDrag() writes and then read it back from mime data.
 * Foreign or cut bytes must give no drag at all.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/drag/DragPayload.h"

#include <QDataStream>

namespace tessarine {
namespace {

const ResourceDrag kResources{"/game", {{"main", "ui/", "ok", 7, DraggedType::Image}}};
const TextsDrag kTexts{"/data/game", "texts", {7, 12}};

// QDataStream writes each type in its own form, so callers must pass exact types. A bare literal
// would go out as 8-bit characters, unlike a QString.
template <typename... Values>
QByteArray streamOf(const Values&... values) {
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    (out << ... << values);
    return bytes;
}

TEST(DragPayload, ResourcesTravelWithANumberForTheirCount) {
    // The qint32 after the folder is the count; the last one is the kind, as Image travels as 3.
    const QByteArray bytes = streamOf(QString("____asset_composer_data____"), QString("/game"), qint32{1},
                                      QString("main"), QString("ui/"), QString("ok"), qint64{7}, qint32{3});
    EXPECT_EQ(encodeDrag(kResources), bytes);
    EXPECT_EQ(readResourceDrag(dragMimeData(bytes).get()), kResources);
}

TEST(DragPayload, TextsTravelWithAStringForTheirCount) {
    const QByteArray bytes = streamOf(QString("____text_composer_data____"), QString("/data/game"), QString("texts"),
                                      QString("2"), qint32{7}, qint32{12});
    EXPECT_EQ(encodeDrag(kTexts), bytes);
    EXPECT_EQ(readTextsDrag(dragMimeData(bytes).get()), kTexts);
}

TEST(DragPayload, ObjectsTravelWithTheirProject) {
    const ObjectsDrag objects{"/game", {7, 12}};
    const QByteArray bytes = streamOf(QString("project_tree"), QString("7,12"), QString("/game"));
    EXPECT_EQ(encodeDrag(objects, kProjectTreeDragMarker), bytes);
    EXPECT_EQ(readObjectsDrag(dragMimeData(bytes).get()), objects);
    // With no marker given, encodeDrag() uses a default that the reader takes as well.
    EXPECT_EQ(readObjectsDrag(dragMimeData(encodeDrag(objects)).get()), objects);
}

TEST(DragPayload, RefusesForeignAndCutData) {
    // The second claims a string of 0x7ffffffe bytes with 5 behind it, the third ends after its
    // marker, and the last two lack one byte of their final number.
    for (const QByteArray& bytes :
         {QByteArray(), QByteArray("\x7f\xff\xff\xfe junk"), streamOf(QString("project_tree")),
          encodeDrag(kResources).chopped(1), encodeDrag(kTexts).chopped(1)}) {
        EXPECT_FALSE(readResourceDrag(dragMimeData(bytes).get()));
        EXPECT_FALSE(readTextsDrag(dragMimeData(bytes).get()));
        EXPECT_FALSE(readObjectsDrag(dragMimeData(bytes).get()));
    }
    EXPECT_EQ(dragMarker(nullptr), "");
}

} // namespace
} // namespace tessarine
