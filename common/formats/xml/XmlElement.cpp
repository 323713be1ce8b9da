/*
 * Looks up, changes and moves the attributes and children of an element in a tree. Each element
 * owns its children through unique pointers, and each child points back at its parent, a link that
 * `insert` sets and `take` clears. The ways of adding a child all end in `insert`. Lookups of a
 * single attribute or child return the first match.
 */
#include "common/formats/xml/XmlElement.h"

#include <algorithm>

namespace tessarine {

// Recursive: `append` gives each copied child its new parent, while the topmost copy keeps none.
std::unique_ptr<XmlElement> XmlElement::clone() const {
    auto copy = std::make_unique<XmlElement>(m_name, m_attributes);
    copy->m_text = m_text;
    for (const auto& element : m_children)
        copy->append(element->clone());
    return copy;
}

// Null tells a missing attribute from an empty one. The pointer holds only until the attributes
// change.
const QString* XmlElement::findAttribute(const QString& name) const {
    for (const Attribute& attribute : m_attributes) {
        if (attribute.name == name)
            return &attribute.value;
    }
    return nullptr;
}

bool XmlElement::hasAttribute(const QString& name) const {
    return findAttribute(name) != nullptr;
}

QString XmlElement::attribute(const QString& name, const QString& fallback) const {
    const QString* value = findAttribute(name);
    return value ? *value : fallback;
}

int XmlElement::intAttribute(const QString& name, int fallback) const {
    bool ok = false;
    // A missing attribute reads as empty text, which is no number, so it ends in the fallback just
    // like "12px".
    const int value = attribute(name).toInt(&ok);
    return ok ? value : fallback;
}

double XmlElement::doubleAttribute(const QString& name, double fallback) const {
    bool ok = false;
    const double value = attribute(name).toDouble(&ok);
    return ok ? value : fallback;
}

void XmlElement::setAttribute(const QString& name, const QString& value) {
    const auto found = std::ranges::find(m_attributes, name, &Attribute::name);
    if (found != m_attributes.end())
        found->value = value;
    else
        m_attributes.push_back({name, value});
}

void XmlElement::setAttribute(const QString& name, int value) {
    setAttribute(name, QString::number(value));
}

void XmlElement::removeAttribute(const QString& name) {
    // The name is copied, since the caller's may belong to an attribute that is moved or erased
    // here.
    std::erase_if(m_attributes, [name](const Attribute& attribute) { return attribute.name == name; });
}

std::vector<XmlElement*> XmlElement::children(const QString& name) const {
    std::vector<XmlElement*> named;
    for (const auto& element : m_children) {
        if (element->m_name == name)
            named.push_back(element.get());
    }
    return named;
}

XmlElement* XmlElement::child(const QString& name) const {
    for (const auto& element : m_children) {
        if (element->m_name == name)
            return element.get();
    }
    return nullptr;
}

XmlElement& XmlElement::ensureChild(const QString& name) {
    XmlElement* existing = child(name);
    return existing ? *existing : append(name);
}

XmlElement& XmlElement::append(const QString& name) {
    return append(std::make_unique<XmlElement>(name));
}

XmlElement& XmlElement::append(std::unique_ptr<XmlElement> element) {
    return insert(m_children.size(), std::move(element));
}

XmlElement& XmlElement::insert(std::size_t index, std::unique_ptr<XmlElement> element) {
    element->m_parent = this;
    // With 3 children, an index of 9 becomes 3, the end.
    const auto position = m_children.begin() + static_cast<std::ptrdiff_t>(std::min(index, m_children.size()));
    return **m_children.insert(position, std::move(element));
}

std::unique_ptr<XmlElement> XmlElement::take(const XmlElement& element) {
    const auto found = std::ranges::find_if(m_children, [&](const auto& own) { return own.get() == &element; });
    if (found == m_children.end())
        return nullptr;
    // Moved out first, as erasing the slot would otherwise destroy the element.
    std::unique_ptr<XmlElement> taken = std::move(*found);
    m_children.erase(found);
    taken->m_parent = nullptr;
    return taken;
}

void XmlElement::removeChildren(const QString& name) {
    // The name may be that of a child destroyed on the way, hence the copy.
    std::erase_if(m_children, [name](const auto& element) { return element->m_name == name; });
}

} // namespace tessarine
