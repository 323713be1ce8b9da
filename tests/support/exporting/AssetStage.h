#pragma once

#include "export/assets/state/ExportContext.h"
#include "tests/support/project/TestEditor.h"

#include <QImage>

namespace tessarine::test {

/// Keeps what an export shows.
struct RecordingExportHost : exporting::ExportHost {
    RecordingProgress steps;
    RecordingPrompts boxes;
    bool skipping = false;
    QStringList duplicates;

    Progress& progress() override { return steps; }
    Prompts& prompts() override { return boxes; }
    [[nodiscard]] bool skipsErrors() const override { return skipping; }
    void showDuplicates(const QStringList& lines) override { duplicates = lines; }
};

/// An opaque picture in which every turn, shift or mix-up shows.
[[nodiscard]] QImage patternPicture(QSize size, int seed);

/// A project whose resources a test makes up, and the steps of the asset stage in the order of an export.
class AssetStage {
public:
    AssetStage();

    /// These write the files and give the id. A name may have a folder.
    int addImage(const QString& name, QSize size, int border = 0);
    int addAnimation(const QString& name, QSize size, int frames);
    /// The content of the file is its name. Every run selects it.
    template <typename Record>
    int addFile(QMap<int, Record>& records, const QString& name) {
        writeSource(records[++base.maxIntId], name, name.toUtf8());
        return base.maxIntId;
    }
    void writeSource(level::BaseResourceInfo& record, const QString& name, const QByteArray& bytes) const;
    /// A new screen with one scene that shows these resources.
    level::Screen& show(const QList<int>& ids);

    /// The picture that an image or a frame was made with.
    [[nodiscard]] QImage source(int id, int frame = 0) const;

    /// From the scenes to the export folder's resource base, in "<name>/common/imgs".
    [[nodiscard]] bool exportResources(const QString& name = "out",
                                       exporting::RunKind kind = exporting::RunKind::Program);
    /// From there to the converted copy.
    [[nodiscard]] bool convertAndPack();
    [[nodiscard]] QString convertedFolder() const;
    [[nodiscard]] QString problems() const { return host.boxes.texts().join('\n'); }

    TestEditor editor{TestEditor::Types::Sample};
    level::ResourceBase base;
    exporting::ExportSettings settings;
    RecordingExportHost host;
    exporting::ExportReporter reporter{host, editor.clock};
    exporting::SystemToolRunner tools{reporter};
    /// Of the last run.
    std::unique_ptr<exporting::ExportContext> context;

private:
    level::ImageResourceInfo writePicture(const QString& name, QSize size, int seed) const;
};

} // namespace tessarine::test
