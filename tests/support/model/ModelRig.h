#pragma once

// A project in memory on a small catalogue that has every kind of property.

#include "project/model/ModelEdit.h"
#include "project/model/ProjectDocument.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"

namespace tessarine::level {

inline void PrintTo(const Property& pair, std::ostream* out) {
    *out << pair.id << '=' << pair.value;
}

} // namespace tessarine::level

namespace tessarine::test {

struct FakeResources : level::ResourceLookup {
    QHash<int, level::ImageGeometry> images;
    QHash<int, level::TextAttachments> texts;

    [[nodiscard]] std::optional<level::ImageGeometry> imageGeometry(int id) const override;
    /// With a border of one pixel.
    [[nodiscard]] std::optional<QList<QSize>> textureSizes(int id) const override;
    [[nodiscard]] level::TextAttachments textAttachments(int textId) const override { return texts.value(textId); }
};

struct RecordingHistory : level::HistorySink {
    std::vector<level::ModelEdit> edits;

    void record(level::ModelEdit edit) override { edits.push_back(std::move(edit)); }
    [[nodiscard]] std::vector<int> actionNumbers() const;
};

/// One unmodified layout of 1024 x 768 with screen 1, which shows scene 2. New ids start at 100. The catalogue has
/// the types "image", "refs", "machine", "mwindow", "effect", "salesmanager", "stat" and "isomap".
struct ModelRig {
    ModelRig();

    level::Layout& addLayout(const QString& name, float width = 1024, float height = 768);
    level::Screen& addScreen(int id);
    level::Scene& addScene(level::Screen& parent, int id);
    /// Named "o" and its id. Records and marks nothing.
    level::SceneObject& addObject(level::SceneObject& parent, int id, const QString& type = "image",
                                  const level::PropertyList& values = {});

    RecordingPrompts prompts;
    FakeResources resources;
    level::ObjectTypeSets sets;
    level::ProjectDocument document{sets, prompts};
    RecordingHistory history;
    level::ModelContext& context = document.context();
    level::Layout* layout = nullptr;
    level::Screen* screen = nullptr;
    level::Scene* scene = nullptr;
};

/// Everything that an item and its descendants hold, as text to compare.
[[nodiscard]] QString describe(const level::PropertyOwner& item);

} // namespace tessarine::test
