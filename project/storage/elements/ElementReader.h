#pragma once

#include "common/formats/xml/XmlElement.h"
#include "project/model/items/Layout.h"

#include <QHash>

#include <vector>

namespace tessarine::level {

/// An item that a reader has met.
struct NamedId {
    QString name;
    int id = 0;

    bool operator==(const NamedId&) const = default;
};

/// Builds items from their elements, in layout files, split files, item files and debugger dumps alike.
/// It records no history and marks nothing. What the catalogue does not know is kept in the item.
class ElementReader {
public:
    explicit ElementReader(ModelContext& context) : m_context(context) {}

    /// An object of an unknown type becomes an error object.
    [[nodiscard]] std::unique_ptr<SceneObject> readObject(const XmlElement& element);
    [[nodiscard]] std::unique_ptr<Scene> readScene(const XmlElement& element);
    /// The screen shows those of its scenes that `layout` has, and is part of the layout afterwards.
    Screen& readScreen(Layout& layout, const XmlElement& element);

    /// Replace all that the item holds by what the element says.
    void rereadScene(Scene& scene, const XmlElement& element);
    void rereadScreen(Screen& screen, const XmlElement& element);

    /// Appends the state that the element describes.
    void loadState(SceneObject& object, const XmlElement& element);
    /// The id where there is none.
    [[nodiscard]] static quint64 birthmarkOf(const XmlElement& itemElement);
    /// The scenes that a screen's element names.
    [[nodiscard]] static QList<int> sceneIdsOf(const XmlElement& screenElement);

    /// Every screen, scene and object read since the last call.
    [[nodiscard]] std::vector<NamedId> takeIdsMet() { return std::exchange(m_idsMet, {}); }

private:
    /// What the properties stand for with which a new object of that type begins otherwise than a stored one without
    /// them.
    PropertyList meaningsOfMissing(const SceneObject& fresh);
    void loadObjectElement(SceneObject& object, const XmlElement& element);
    void loadScreenElement(Screen& screen, const XmlElement& element);

    ModelContext& m_context;
    QHash<QString, PropertyList> m_meaningsOfMissing;
    std::vector<NamedId> m_idsMet;
};

} // namespace tessarine::level
