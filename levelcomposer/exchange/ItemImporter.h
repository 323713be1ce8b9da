#pragma once

#include "levelcomposer/exchange/BaseEditors.h"
#include "levelcomposer/exchange/LinkedItems.h"
#include "levelcomposer/tree/core/Project.h"

namespace tessarine::level {

/// One import of an item folder. Everything gets new ids, and the references between the imported items, resources and
/// texts follow them.
class ItemImporter {
public:
    /// `path` is the item file.
    ItemImporter(Project& project, BaseEditors& editors, const QString& path, Prompts& prompts);

    /// Adds the file's items under the row. What was taken over before a failure stays in the project.
    [[nodiscard]] bool importItem(const QPersistentModelIndex& target);

private:
    [[nodiscard]] std::vector<XmlElement*> elements(const QString& section, const QString& tag) const;
    [[nodiscard]] bool checkTarget(ItemKind kind) const;
    [[nodiscard]] bool checkLock(const PropertyOwner& target) const;
    [[nodiscard]] bool checkSceneReferences() const;
    /// Without a texts base of its own, the project gets a new file, which must not replace another.
    [[nodiscard]] bool checkPlaceForTexts() const;

    bool importResources(const XmlElement& base);
    bool importTexts(XmlElement& texts);
    bool adoptTexts(XmlElement& texts);
    [[nodiscard]] QString adoptedTextsFile() const;

    bool renumberItems();
    bool remapElementIds(XmlElement& element);
    bool renumberObjects(XmlElement& holder);
    /// Of some types a game has only one object. Links to another one lead to it.
    [[nodiscard]] bool isSecondOfItsType(const XmlElement& object);

    bool addItems(const QPersistentModelIndex& target);
    bool addScreens(const QPersistentModelIndex& target);
    bool addObjects(const std::vector<XmlElement*>& objects, const QPersistentModelIndex& target);
    bool add(DetachedItem item, const QPersistentModelIndex& target) const;
    [[nodiscard]] std::unique_ptr<SceneObject> read(const XmlElement& element);
    void followNewIds(PropertyOwner& item);
    [[nodiscard]] QList<int> followNewIds(const QList<int>& screenIds) const;
    void reportCutLinks() const;
    [[nodiscard]] bool hasMeaning(const QString& name) const;
    void copyFiles() const;

    Project& m_project;
    BaseEditors& m_editors;
    ProjectResources& m_resources;
    Prompts& m_prompts;
    QString m_path;
    QString m_folder;
    std::unique_ptr<XmlElement> m_root;

    IdMap m_itemIds;
    /// Of each such type, what the file calls the first one.
    QHash<QString, int> m_firstOfType;
    QStringList m_leftOut;
    IdMap m_resourceIds;
    IdMap m_fontIds;
    QMap<int, QString> m_missingResources;
    IdMap m_textIds;
    std::optional<LinkedItems> m_linked;
    /// What the imported items referred to and this project does not have, by the name of the item.
    QMap<QString, QStringList> m_cutLinks;
    QList<QPointer<PropertyOwner>> m_added;
};

} // namespace tessarine::level
