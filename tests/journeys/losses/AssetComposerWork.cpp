#include "tests/journeys/losses/Work.h"

#include "common/formats/xml/XmlText.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/texts/TextsSamples.h"

namespace tessarine::test {

namespace {

/// Each new image moves the file id of the gallery's model up by one, in the resource base and in "viewer.db".
class AddingImages : public Work {
public:
    AddingImages() {
        EXPECT_TRUE(copyFolder(sourceFolder() / "samples/gallery", toPath(folder())));
        startHub();
    }

    QString folder() const override { return m_root / "gallery"; }

    QList<int> storedNumbers() const override {
        const auto base = readXmlFile(folder() + "/art/art.vova");
        return {base ? (*base)->ensureChild("models").ensureChild("mdl").ensureChild("img").intAttribute("fid") : -1,
                rowsOf(folder() + "/viewer.db", "SELECT FID FROM Surface").value(0).toInt()};
    }

    bool open() override {
        return start(Program::AssetComposer, {folder() + "/project.resproj"}, "^Asset Composer.*resproj");
    }

    void editAndSave() override {
        // A picture whose copy was not followed by a save is in the way of another of its name.
        m_picture = QString("picture%1.png").arg(++m_pictures);
        QImage picture(32, 32, QImage::Format_RGB32);
        picture.fill(Qt::red);
        EXPECT_TRUE(picture.save(m_root / m_picture));

        click(kBaseRow);
        click(kAddImagesButton);
        if (focus(kFileDialog).isEmpty())
            return;
        m_display.type(m_root / m_picture);
        m_display.press("Return");
        if (await([this] { return isCopied() || complains(); }) && isCopied())
            save();
    }

    void saveAgain() override {
        acceptBox();
        isCopied() ? save() : editAndSave();
    }

private:
    static constexpr QPoint kBaseRow{64, 119};
    static constexpr QPoint kAddImagesButton{209, 45};
    static constexpr char kFileDialog[] = "^Add image files";

    [[nodiscard]] bool isCopied() const { return m_root.exists("gallery/art/" + m_picture); }
    void save() const { press("ctrl+s"); }

    QtTemporaryFolder m_root;
    int m_pictures = 0;
    QString m_picture;
};

} // namespace

std::unique_ptr<Work> addingImages() {
    return std::make_unique<AddingImages>();
}

} // namespace tessarine::test
