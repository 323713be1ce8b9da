#pragma once

#include <QString>

#include <memory>
#include <vector>

namespace tessarine {

/// An XML element that keeps its attributes and children in order, so that a file read and written again stays the
/// same. An element keeps its address for as long as it lives, wherever it is moved in a tree.
class XmlElement {
public:
    struct Attribute {
        QString name;
        QString value;
        bool operator==(const Attribute&) const = default;
    };
    using Children = std::vector<std::unique_ptr<XmlElement>>;

    /// Each attribute has a name of its own.
    explicit XmlElement(QString name, std::vector<Attribute> attributes = {})
        : m_name(std::move(name)), m_attributes(std::move(attributes)) {}
    XmlElement(const XmlElement&) = delete;
    XmlElement& operator=(const XmlElement&) = delete;

    /// A deep copy without a parent.
    [[nodiscard]] std::unique_ptr<XmlElement> clone() const;

    [[nodiscard]] const QString& name() const { return m_name; }
    void setName(const QString& name) { m_name = name; }

    /// The character data directly inside the element; blanks between child elements are not kept.
    [[nodiscard]] const QString& text() const { return m_text; }
    void setText(const QString& text) { m_text = text; }

    [[nodiscard]] const std::vector<Attribute>& attributes() const { return m_attributes; }
    [[nodiscard]] bool hasAttribute(const QString& name) const;
    [[nodiscard]] QString attribute(const QString& name, const QString& fallback = {}) const;
    /// `fallback` when the attribute is missing or no number.
    [[nodiscard]] int intAttribute(const QString& name, int fallback = 0) const;
    [[nodiscard]] double doubleAttribute(const QString& name, double fallback = 0) const;
    /// An attribute that exists keeps its place; a new one goes last.
    void setAttribute(const QString& name, const QString& value);
    void setAttribute(const QString& name, int value);
    void removeAttribute(const QString& name);

    [[nodiscard]] XmlElement* parent() const { return m_parent; }
    [[nodiscard]] const Children& children() const { return m_children; }
    [[nodiscard]] std::vector<XmlElement*> children(const QString& name) const;
    /// The first child of that name, or null.
    [[nodiscard]] XmlElement* child(const QString& name) const;
    /// The first child of that name, appended when there is none.
    XmlElement& ensureChild(const QString& name);

    XmlElement& append(const QString& name);
    XmlElement& append(std::unique_ptr<XmlElement> element);
    /// An index past the end appends.
    XmlElement& insert(std::size_t index, std::unique_ptr<XmlElement> element);
    /// Takes a child out of this element; null when it is no child of it.
    std::unique_ptr<XmlElement> take(const XmlElement& element);
    void removeChildren(const QString& name);
    void removeChildren() { m_children.clear(); }

private:
    [[nodiscard]] const QString* findAttribute(const QString& name) const;

    QString m_name;
    QString m_text;
    std::vector<Attribute> m_attributes;
    Children m_children;
    XmlElement* m_parent = nullptr;
};

} // namespace tessarine
