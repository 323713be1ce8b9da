/*
 * Checks what the record of a picture holds after a paint program has saved the file anew, first
 * for chosen cases and then for random stories. Artist makes one version after another and knows
 * where the pivot lies in each. NewVersions writes such a version over the project's file, sets
 * its time and only then calls noteRepaintedPictures, either in the running project or after a
 * restart. The random test compares the frame's tx + px and ty + py with the artist's pivot after
 * each step, and hands the place it found back to the artist.
 */
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "assetcomposer/base/resources/HitShapes.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "tests/support/assets/AssetProject.h"
#include "tests/support/random/Seeds.h"

#include <QPainter>

#include <random>

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::IsEmpty;

/// A picture file as a paint program saves it.
struct Version {
    std::string what;
    QImage image;
    /// Which point of the file belongs where an object is that shows the picture.
    QPointF pivot;
    /// It is the first canvas, at any scale.
    bool isCanvas = false;
    /// It is larger, but was not scaled.
    bool hasGrown = false;
    /// It was cut out, and has margins since.
    bool isRubbedOut = false;
};

/// Whether one size may be the other, scaled as a whole.
bool haveOneShape(QSize one, QSize other) {
    // The cross products are equal for equal proportions. If rounding moves each side of the other
    // size by up to one pixel, they differ by at most width plus height of the first. For 100x80
    // and 151x120 that is 80, within 180; for 100x80 and 120x80 it is 1600, so the shapes differ.
    return std::abs(one.width() * other.height() - one.height() * other.width()) <= one.width() + one.height();
}

/// Saves one version of a picture after the other, each made from the last or on the first canvas.
class Artist {
public:
    // Members are initialised in the order of their declaration: the canvas needs the random
    // numbers, the pivot needs the canvas, and onCanvas() needs all three. Moving a declaration
    // below would read one before it is set.
    explicit Artist(unsigned seed)
        : m_random(seed), m_canvas(100 + upTo(200), 80 + upTo(150)),
          m_pivot(upTo(m_canvas.width()), upTo(m_canvas.height())), m_last(onCanvas()) {}

    [[nodiscard]] const Version& last() const { return m_last; }
    /// After an import has cut the picture out.
    void goOnWithCutOut() { m_last = cutOut(); }
    /// The program knows whole pixels only.
    void goOnFrom(QPointF pivot) { m_last.pivot = pivot; }

    // Draws again until the new picture can be understood in one way only. The last version is
    // replaced after the loop, so rejected attempts all start from the same picture.
    void paint() {
        Version next;
        do {
            next = version();
        } while (hasTwoOrigins(next));
        m_last = next;
    }

    // Gives 0 to end - 1. The end must be positive, since it is the divisor.
    int upTo(int end) { return static_cast<int>(m_random() % static_cast<unsigned>(end)); }

private:
    Version version() {
        const double scale = std::array{0.5, 0.75, 1.25, 1.5, 2.0, 3.0}[upTo(6)];
        // Keeps sizes in bounds: past 600 pixels the next version is the canvas again, which is at
        // most 299x229. After something was rubbed out, upTo(4) leaves out cutting and glowing,
        // the two cases that depend on the edges.
        const bool isLarge = std::max(m_last.image.width(), m_last.image.height()) > 600;
        // Nobody can tell where a file is cropped or grows once something was rubbed out at its edges.
        switch (isLarge ? 0 : upTo(m_last.isRubbedOut ? 4 : 6)) {
        case 0:
            return onCanvas();
        case 1:
            return scaled(onCanvas(), scale);
        case 2:
            return scaled(m_last, scale);
        case 3:
            return repainted();
        case 4:
            return upTo(2) == 0 ? cutOut() : scaled(cutOut(), scale);
        default:
            return glowing(3 + upTo(15), upTo(10));
        }
    }

    /// It would also fit another way to it, as when a square picture gets a glow.
    [[nodiscard]] bool hasTwoOrigins(const Version& next) const {
        // If the size equals that of the last picture, the canvas or the cut-out, the first of
        // these that matches decides alone: the version is rejected when its pivot is more than 2
        // pixels from where that reading puts it.
        const QSize size = next.image.size();
        const QSize former = m_last.image.size();
        const Version formerCutOut = cutOut();
        for (const auto& [known, pivot] : {std::pair{former, m_last.pivot},
                                           {m_canvas, QPointF(m_pivot)},
                                           {formerCutOut.image.size(), formerCutOut.pivot}}) {
            if (size == known)
                return (pivot - next.pivot).manhattanLength() > 2;
        }
        // With an unknown size, proportions could mislead. Margins in the canvas's shape look like
        // the scaled canvas, and a 100x100 picture that grows to 120x120 looks scaled by 1.2. A
        // 200x100 one that grows to 220x120 has a new shape and passes.
        const bool hasMargins = opaqueBounds(next.image).size() != size;
        return (hasMargins && !next.isCanvas && haveOneShape(m_canvas, size)) ||
               (next.hasGrown && haveOneShape(former, size));
    }

    // Starting again from the canvas leaves isRubbedOut false, so cutting and glowing become
    // possible again.
    Version onCanvas() { return {"on its canvas", drawnOn(m_canvas), m_pivot, true}; }
    static Version scaled(Version version, double scale) {
        // A paint program scales to whole pixels, which counts for a pivot far beside a small picture.
        const auto longerSide = [&] { return std::max(version.image.width(), version.image.height()); };
        const double former = longerSide();
        version.image =
            version.image.scaled(version.image.size() * scale, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        // Uses the factor that the rounded image really has. At 0.75 a side of 33 becomes 25,
        // which is a factor of 0.7576, so a pivot at 400 goes to 303 and not to 300. The old
        // length had to be read before the image was replaced.
        version.pivot *= longerSide() / former;
        version.hasGrown = false;
        version.what = "scaled " + version.what;
        return version;
    }
    Version repainted() {
        // The new ellipse leaves margins, so a picture that was full before counts as rubbed out
        // from now on.
        const bool isFull = opaqueBounds(m_last.image) == m_last.image.rect();
        return {"repainted", drawnOn(m_last.image.size()), m_last.pivot, m_last.isCanvas,
                false,       m_last.isRubbedOut || isFull};
    }
    [[nodiscard]] Version cutOut() const {
        const QRect drawn = opaqueBounds(m_last.image);
        // The pivot may end up outside the picture: (50, 40) with a drawing that starts at (60,
        // 30) becomes (-10, 10).
        return {"cut out", m_last.image.copy(drawn), m_last.pivot - drawn.topLeft()};
    }
    [[nodiscard]] Version glowing(int glow, int margin) const {
        // The old picture moves by glow plus margin on both axes, and so does its pivot. With a
        // glow of 5 and a margin of 3, a 100x80 picture becomes 116x96 and its pivot moves by 8.
        const QPoint start(glow + margin, glow + margin);
        const QRect shine = opaqueBounds(m_last.image).translated(start).adjusted(-glow, -glow, glow, glow);
        QImage image = withEllipse(m_last.image.size() + 2 * QSize(start.x(), start.y()), shine, Qt::yellow);
        // The temporary painter ends with this statement, before the image is copied into the
        // result.
        QPainter(&image).drawImage(start, m_last.image);
        return {"glowing", image, m_last.pivot + start, false, true};
    }

    QImage drawnOn(QSize size) {
        // Each side is between a fifth and just under seven tenths of the picture's, so that the
        // place below can be drawn without the ellipse leaving the picture.
        const QSize drawn = size / 5 + QSize(upTo(size.width() / 2), upTo(size.height() / 2));
        const QPoint place(upTo(size.width() - drawn.width()), upTo(size.height() - drawn.height()));
        return withEllipse(size, {place, drawn}, Qt::red);
    }
    static QImage withEllipse(QSize size, QRect place, Qt::GlobalColor colour) {
        QImage image(size, QImage::Format_ARGB32);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        painter.setRenderHint(QPainter::Antialiasing);
        // An outline would reach beyond the given rectangle.
        painter.setPen(Qt::NoPen);
        painter.setBrush(colour);
        painter.drawEllipse(place);
        return image;
    }

    std::mt19937 m_random;
    QSize m_canvas;
    QPoint m_pivot;
    Version m_last;
};

struct NewVersions : testing::Test, test::AssetProject {
    // Negative seconds give an older file. The file has to be open for setFileTime. A failed
    // assertion ends this helper, not the test that calls it.
    static void setTime(const QString& path, int secondsFromNow) {
        QFile file(path);
        ASSERT_TRUE(
            file.open(QIODevice::ReadWrite) &&
            file.setFileTime(QDateTime::currentDateTime().addSecs(secondsFromNow), QFile::FileModificationTime));
    }
    /// As a paint program does, a while after the base was saved.
    static void save(const QImage& image, const QString& path) {
        ASSERT_TRUE(image.save(path));
        // Comes after the save, which would set the time to now.
        setTime(path, 60);
    }
    // The date passed is just after the epoch, so every file saved here is later than it.
    void saveWhileOpen(const QImage& image, const QString& path) {
        save(image, path);
        noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    }
    // The base is stored first, so the picture is newer than the base that the restart reads.
    // Tests look up their resources again afterwards.
    void saveWhileClosed(const QImage& image, const QString& path) {
        project->saveBases();
        save(image, path);
        restart();
        noteRepaintedPictures(*project);
    }
    QImage drawing(QSize size, QRect drawn) { return QImage(picture("drawing.png", size, drawn)); }
};

// The expected strings below follow this order. An attribute that the record lacks shows as a
// dash.
constexpr char kPlaces[] = "tx ty cw ch px py cx cy sw sh";

TEST_F(NewVersions, ALayerInTheCornerOfItsCanvasShowsNothingBesideIt) {
    const QSize canvas(400, 300);
    TImageResource* image =
        base().addImage(picture("a.png", canvas, {200, 100, 80, 60}), {.pivot = QPoint(), .border = 0});
    image->setHasMask(true);
    // The pivot was the drawing's top left corner, (200, 100) on the canvas. The new drawing
    // starts at (0, 0), so px and py have to become 200 and 100.
    saveWhileOpen(drawing(canvas, {0, 0, 32, 20}), image->filePath());
    for (int visit = 0; visit < 2; ++visit) {
        image = find<TImageResource>("a");
        EXPECT_EQ(attributesOf(image->node(), kPlaces), "tx=0 ty=0 cw=32 ch=20 px=200 py=100 cx=0 cy=0 sw=400 sh=300");
        // One bit for each pixel shown: 640 bits make 80 bytes. The whole canvas would take 15000.
        EXPECT_EQ(folder.read("project/main/a.msk").size(), 32 * 20 / 8);
        recreateMasks(*project);
        reopen();
        noteRepaintedPictures(*project);
    }
}

TEST_F(NewVersions, APictureThatShowsNothingIsNotedAsLargeAsItsFile) {
    // A rectangle of no width but height 1 stands for a transparent picture, while a default QRect
    // gives one that is opaque throughout.
    const TImageResource* image = base().addImage(picture("a.png", {60, 50}, {0, 0, 0, 1}), {.border = 0});
    EXPECT_EQ(attributesOf(image->node(), "fw fh"), "fw=60 fh=50");
}

TEST_F(NewVersions, OneOfTheSameSizeGetsANewMask) {
    const auto drawn = [this](QRect opaque) { return QImage(picture("ring.png", {16, 2}, opaque)); };
    TImageResource* image = base().addImage(picture("a.png", {16, 2}, {}), {.border = 0});
    image->setHasMask(true);
    saveWhileOpen(drawn({0, 0, 8, 2}), image->filePath());
    // Each row of 16 pixels takes two bytes, and the left half is opaque. The length is given
    // because the bytes contain zeros.
    EXPECT_EQ(folder.read("project/main/a.msk"), QByteArray("\xFF\0\xFF\0", 4));
    saveWhileClosed(drawn({8, 0, 8, 2}), image->filePath());
    EXPECT_EQ(folder.read("project/main/a.msk"), QByteArray("\0\xFF\0\xFF", 4));

    TImageResource* sharing = base().addImage(picture("b.png", {16, 2}), {.border = 0});
    // From here on two records show the same file. A new version of it must cost neither its mask
    // nor raise a question.
    sharing->frame().src = "a.png";
    sharing->frame().hasmask = true;
    saveWhileOpen(drawn({0, 0, 8, 2}), sharing->filePath());
    EXPECT_TRUE(sharing->frame().hasmask && find<TImageResource>("a")->frame().hasmask);
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(NewVersions, ACopyThatKeepsTheTimeOfAnOlderPictureGetsANewMask) {
    base().addImage(picture("a.png", {16, 2}), {.border = 0})->setHasMask(true);
    // An old record shows a part of its file.
    TImageResource* part = base().addImage(picture("part.png", {40, 30}), {.border = 0});
    QRect(5, 5, 30, 20).getRect(&part->frame().tx, &part->frame().ty, &part->frame().cw, &part->frame().ch);
    part->writeImageXml();
    for (const char* size : {"sw", "sh", "fw", "fh"})
        part->node().removeAttribute(size);
    const QString shown = attributesOf(part->node(), kPlaces);
    project->saveBases();

    ASSERT_TRUE(
        copyFile(picture("older.png", {16, 2}, {8, 0, 8, 2}), folder / "project/main/a.png", IfExists::Replace));
    // Both files are now older than the stored base, so their time alone does not tell that one
    // has changed. The mask has to follow the new a.png, while the untouched part.png keeps its
    // rectangle.
    for (const char* name : {"a.png", "part.png"})
        setTime(folder / "project/main" + '/' + name, -3600);
    restart();
    noteRepaintedPictures(*project);
    EXPECT_EQ(folder.read("project/main/a.msk"), QByteArray("\0\xFF\0\xFF", 4));
    EXPECT_EQ(attributesOf(find<TImageResource>("part")->node(), kPlaces), shown);
}

TEST_F(NewVersions, APolygonStaysWhereItWasDrawn) {
    const QSize canvas(200, 300);
    TImageResource* image = base().addImage(picture("a.png", canvas, {75, 55, 50, 196}), {.border = 0});
    const QPolygonF head(QRectF(0, 0, 50, 50));
    writeShapes({{}, {head}}, image->node());
    saveWhileOpen(drawing(canvas, {65, 25, 70, 226}), image->filePath());
    // The drawing started at (75, 55) and now starts at (65, 25), so the head lies 10 further
    // right and 30 further down in it.
    EXPECT_EQ(readShapes(image->node()).polygons.front(), head.translated(10, 30));
    ASSERT_TRUE(image->replaceImage(picture("new/a.png", canvas, {70, 40, 60, 211})));
    EXPECT_EQ(readShapes(image->node()).polygons.front(), head.translated(5, 15));
    ASSERT_TRUE(image->replaceImage(picture("new/glowing.png", {100, 251})));
    // The last drawing was 60x211 and this one is 100x251, which leaves 20 on each side: (5, 15)
    // becomes (25, 35).
    EXPECT_EQ(readShapes(image->node()).polygons.front(), head.translated(25, 35)) << "with a glow around it";

    TImageResource* untrimmed =
        base().addImage(picture("b.png", canvas, {75, 55, 50, 196}), {.border = 0, .crop = false});
    writeShapes({{}, {head.translated(75, 55)}}, untrimmed->node());
    // Here the file had kept its margins, and this call cuts them off, so the shape moves back by
    // (75, 55).
    ASSERT_TRUE(untrimmed->updateCurrentImg());
    EXPECT_EQ(readShapes(untrimmed->node()).polygons.front(), head) << "cut to the picture";
}

TEST_F(NewVersions, WhatIsCutOutOrReadAnewKeepsItsCanvas) {
    const QSize canvas(400, 300);
    const QRect drawn(200, 100, 80, 50);
    TImageResource* image = base().addImage(picture("a.png", canvas, drawn), {.border = 0});
    // The pivot defaults to the middle of the 80x50 drawing. The canvas must survive a
    // replacement, a second reading and a return to the full canvas.
    const std::string cutOut = "tx=0 ty=0 cw=80 ch=50 px=40 py=25 cx=200 cy=100 sw=400 sh=300";
    ASSERT_TRUE(image->replaceImage(picture("cut/a.png", drawn.size())));
    EXPECT_EQ(attributesOf(image->node(), kPlaces).toStdString(), cutOut);
    ASSERT_TRUE(image->updateCurrentImg());
    EXPECT_EQ(attributesOf(image->node(), kPlaces).toStdString(), cutOut);
    saveWhileOpen(drawing(canvas, drawn), image->filePath());
    ASSERT_TRUE(image->updateCurrentImg());
    EXPECT_EQ(attributesOf(image->node(), kPlaces).toStdString(), cutOut);
}

TEST_F(NewVersions, ABorderIsNoPartOfThePictureUnlessItWasLeftOut) {
    TImageResource* image =
        base().addImage(picture("a.png", {90, 50}, {10, 5, 40, 40}), {.pivot = QPoint(5, 30), .border = 2});
    // The file was 44x44 with its border and is now twice that. The pivot lay at (7, 32) in the
    // file, so it goes to (14, 64), and without the border of 2 that is (12, 62).
    saveWhileOpen(drawing({88, 88}, {}), image->filePath());
    EXPECT_EQ(attributesOf(image->node(), "tx ty cw ch px py"), "tx=2 ty=2 cw=84 ch=84 px=12 py=62");
    // This is the last size less 2 on each side, so the border is gone and the pivot stays.
    saveWhileOpen(drawing({84, 84}, {}), image->filePath());
    EXPECT_EQ(attributesOf(image->node(), "tx ty cw ch px py"), "tx=0 ty=0 cw=84 ch=84 px=12 py=62");
}

TEST_F(NewVersions, AnAnimationThatIsEnlargedTakesItsNextFrameFromTheLargerCanvas) {
    const QSize canvas(60, 40);
    const QRect drawn[] = {{10, 10, 20, 20}, {12, 6, 30, 24}};
    TAnimationResource* walk =
        base().addAnimation("walk", {picture("1.png", canvas, drawn[0]), picture("2.png", canvas, drawn[1])});
    const QPoint pivot = walk->pivot();
    for (const int frame : {0, 1})
        save(drawing(drawn[frame].size() * 2, {}), walk->frame(frame)->filePath());
    // Both frames are saved before this call, so that it meets the whole animation at twice its
    // size.
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    walk->addFrames({picture("3.png", canvas * 2, {30, 20, 8, 8})});
    EXPECT_THAT(prompts.texts(), IsEmpty());
    EXPECT_EQ(attributesOf(walk->node(), "sw sh"), "sw=120 sh=80");
    EXPECT_EQ(walk->pivot(), pivot * 2);
    EXPECT_EQ(walk->frame(0)->px, (pivot.x() - 10) * 2);
    // The new frame comes from a 120x80 canvas and starts at 30 there, so it is measured against
    // the doubled pivot.
    EXPECT_EQ(walk->frame(2)->px, pivot.x() * 2 - 30);
}

TEST_F(NewVersions, AnExplosionIsEnlargedWithItsEmptyLastPicture) {
    const QSize canvas(140, 100);
    const QRect none(0, 0, 0, 1);
    for (const int border : {0, 2}) {
        project->options().vBorder = border;
        const QString name = QString("blast%1").arg(border);
        TAnimationResource* blast = base().addAnimation(
            name, {picture(name + "_1.png", canvas, {20, 20, 100, 60}), picture(name + "_2.png", canvas, none)});
        const QPoint pivot = blast->pivot();
        save(drawing(2 * canvas, {40, 40, 200, 120}), blast->frame(0)->filePath());
        // The empty frame offers no drawing to compare. It has to follow the first one to the
        // doubled canvas.
        save(drawing(2 * canvas, none), blast->frame(1)->filePath());
        noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
        EXPECT_EQ(attributesOf(blast->node(), "sw sh"), "sw=280 sh=200") << border;
        EXPECT_EQ(blast->pivot(), 2 * pivot) << border;
        EXPECT_EQ(blast->frame(1)->fileSize, 2 * canvas) << "or each export warns of it";
    }
}

/// Records of older versions know no canvas.
TEST_F(NewVersions, AnOldLayerThatLiesOnItsCanvasStaysThereAfterACheckout) {
    const QSize canvas(400, 300);
    const QImage layer = drawing(canvas, {200, 100, 80, 60});
    TImageResource* image = base().addImage(picture("a.png", canvas, {200, 100, 80, 60}), {.pivot = QPoint(3, 50)});
    const QString path = image->filePath();
    saveWhileOpen(layer, path);
    for (const char* size : {"sw", "sh", "fw", "fh"})
        image->node().removeAttribute(size);
    const QString before = attributesOf(image->node(), kPlaces);
    saveWhileClosed(layer, path);
    EXPECT_EQ(attributesOf(find<TImageResource>("a")->node(), kPlaces), before);
    // The pivot was at 200 + 3 = 203 on the canvas, and the drawing now starts at 190, hence
    // px=13.
    saveWhileOpen(drawing(canvas, {190, 100, 90, 70}), path);
    EXPECT_EQ(attributesOf(find<TImageResource>("a")->node(), "tx ty cw ch px py"),
              "tx=190 ty=100 cw=90 ch=70 px=13 py=50");
}

TEST_F(NewVersions, AnOldLayerFindsItsCanvasOnceItIsSavedThereAgain) {
    const QSize canvas(400, 300);
    const QRect place(200, 100, 80, 50);
    struct Case {
        const char* what;
        QSize file;
        QRect drawn;
        const char* expected;
    };
    // The pivot is the middle of the old drawing, (240, 125) on the canvas. Files of the canvas's
    // size keep it there and regain sw and sh: for the moved one, 125 - 60 gives py=65. The others
    // are matched by the drawing alone: the glow adds 10 on each side, so (40, 25) becomes (50,
    // 35).
    const Case cases[] = {
        {"moved", canvas, {200, 60, 80, 50}, "px=40 py=65 sw=400 sh=300"},
        {"wider", canvas, {200, 100, 130, 50}, "px=40 py=25 sw=400 sh=300"},
        {"glowing", {320, 290}, {110, 110, 100, 70}, "px=50 py=35 sw=- sh=-"},
        {"doubled", 2 * canvas, {400, 200, 160, 100}, "px=80 py=50 sw=- sh=-"},
        {"taller", {80, 70}, {}, "px=40 py=35 sw=- sh=-"},
    };
    for (const auto& [what, file, drawn, expected] : cases) {
        const QString name = what;
        TImageResource* image = base().addImage(picture(name + ".png", canvas, place), {.border = 0});
        for (const char* size : {"sw", "sh"})
            image->node().removeAttribute(size);
        reopen();
        image = find<TImageResource>(name);
        saveWhileOpen(drawing(file, drawn), image->filePath());
        EXPECT_EQ(attributesOf(image->node(), "px py sw sh").toStdString(), expected) << what;
    }
}

// NewVersions is a testing::Test already, so only the interface for parameters is added.
struct RandomVersions : NewVersions, testing::WithParamInterface<unsigned> {};

TEST_P(RandomVersions, ShowAllThatIsDrawnWhereItBelongs) {
    Artist artist(GetParam());
    const QPoint pivot = artist.last().pivot.toPoint();
    ASSERT_TRUE(makeFolder(folder / "art") && artist.last().image.save(folder / "art/a.png"));
    base().addImage(folder / "art/a.png", {.pivot = pivot - opaqueBounds(artist.last().image).topLeft(), .border = 0});
    // The frame beside it stays as it is.
    TAnimationResource* walk =
        base().addAnimation("walk", {folder / "art/a.png", picture("b.png", artist.last().image.size())});
    walk->setCommonPivot(pivot);
    walk->save();
    // Looks the frame up on each call, because a restart replaces the objects. Even seeds follow
    // the animation's first frame, odd ones the single image.
    const auto frame = [&]() -> const TFrame& {
        return GetParam() % 2 == 0 ? *find<TAnimationResource>("walk")->frame(0) : find<TImageResource>("a")->frame();
    };
    const QString path = frame().filePath();

    artist.goOnWithCutOut();
    std::string story;
    for (int step = 0; step < 12; ++step) {
        artist.paint();
        const Version& version = artist.last();
        const QSize size = version.image.size();
        story += version.what + ' ' + std::to_string(size.width()) + 'x' + std::to_string(size.height()) + ", ";
        artist.upTo(2) == 0 ? saveWhileOpen(version.image, path) : saveWhileClosed(version.image, path);

        const QPointF place(frame().tx + frame().px, frame().ty + frame().py);
        const QPointF error = place - version.pivot;
        // Each side may be off by 2 pixels, which leaves room for rounding in one step.
        ASSERT_LE(std::max(std::abs(error.x()), std::abs(error.y())), 2) << story;
        const QRect shown(frame().tx, frame().ty, frame().cw, frame().ch);
        ASSERT_TRUE(shown.contains(opaqueBounds(version.image))) << story;
        ASSERT_EQ(find<TAnimationResource>("walk")->frame(1)->px, pivot.x()) << story;
        // Without this, the rounding of twelve steps could add up and exceed the limit.
        artist.goOnFrom(place);
    }
}

INSTANTIATE_TEST_SUITE_P(AtRandom, RandomVersions, testing::ValuesIn(test::seedsOr({1, 2, 3, 4, 5, 6, 7, 8, 9, 10})));

} // namespace
} // namespace tessarine::assets
