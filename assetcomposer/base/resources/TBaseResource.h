#pragma once

#include "assetcomposer/base/TTreeItem.h"
#include "common/formats/xml/XmlElement.h"

#include <QPoint>

#include <optional>

namespace tessarine::assets {

struct TFrame;

/// What all kinds of resource share: an id, a use count and an element in the base's document.
class TBaseResource : public TTreeItem {
public:
    using TTreeItem::TTreeItem;

    [[nodiscard]] int id() const { return m_id; }
    /// How many references LevelComposer holds.
    [[nodiscard]] int use() const { return m_use; }
    /// Writes the element when the count is another; requests no save.
    void setUse(int use);
    /// Changes made through it reach the file with the next save.
    [[nodiscard]] XmlElement& node() const { return *m_element; }

    /// The picture that stands for the resource; null when it has none.
    [[nodiscard]] virtual TFrame* previewFrame() { return nullptr; }
    /// The resource's main file; empty when it has none.
    [[nodiscard]] QString filePath() const;
    [[nodiscard]] virtual QString fileName() const { return {}; }
    /// Whether a file of that name in the resource's folder is one of its own, whatever the case.
    [[nodiscard]] virtual bool usesFile(const QString& fileName) const;
    /// False when the check for missing files is to report the resource.
    [[nodiscard]] virtual bool fileExists() const { return true; }

    // For images and animations; the other kinds ignore them. `save` also writes the element and requests a save.
    virtual void setPivotX(int /*x*/, bool /*save*/) {}
    virtual void setPivotY(int /*y*/, bool /*save*/) {}
    [[nodiscard]] virtual QPoint pivot() const { return {}; }
    void changePivotX(int delta, bool save) { setPivotX(pivot().x() + delta, save); }
    void changePivotY(int delta, bool save) { setPivotY(pivot().y() + delta, save); }

    virtual void readXml(XmlElement& element);
    /// Writes all that the resource holds into its element.
    virtual void writeXml();
    /// `writeXml`, then a throttled save of the base.
    void save();

    bool setName(const QString& name) override;
    [[nodiscard]] QStringList ownedFiles() const override;
    [[nodiscard]] bool canDrag() const override { return true; }
    [[nodiscard]] bool canEdit() const override { return true; }
    [[nodiscard]] bool canDelete() const override { return m_use == 0; }
    void updateXml() override { writeXml(); }

protected:
    /// Gives the resource an id, the base's next unless one is named, and an empty element in its kind's section.
    void createElement(std::optional<int> id = {});
    /// Reads a copy of another base's element and makes it this resource's, under its own name and a new id.
    void importElement(const XmlElement& element, std::optional<int> id = {});
    /// Logs "<className> OnDelete ..." for a deleted file, when the user wants that.
    void logDeletion(const char* className, const QString& fileName) const;
    void OnDelete(Files files) override;

private:
    XmlElement* m_element = nullptr;
    int m_id = 0;
    int m_use = 0;
};

} // namespace tessarine::assets
