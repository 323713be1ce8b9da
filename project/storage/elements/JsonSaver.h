#pragma once

#include "project/storage/elements/Saver.h"

#include <map>
#include <vector>

namespace tessarine::level {

/// The mirror of a document that the Viewer reads: an attribute is a member, and the children with the tag "t" are the
/// array "_t", after the attributes and in the order of their tags. It has no text.
class JsonSaver : public Saver {
public:
    explicit JsonSaver(TextSink sink) : m_sink(std::move(sink)), m_openArrays(1) {}

    void startElement(const QString& name) override;
    void startList(const QString& name) override;
    void writeAttribute(const QString& name, const QString& value, ValueKind kind = ValueKind::Text) override;
    void writeIntAttribute(const QString& name, int value) override;
    void writeText(const QString&) override {}
    void endElement() override;

private:
    /// Held until it is whole, since its children come in any order.
    struct OpenElement {
        std::string name;
        /// The members so far, each followed by a comma.
        std::string members;
        /// The same for the entries of each array of children.
        std::map<std::string, std::string> arrays;

        void appendJsonTo(std::string& text) const;
    };
    void startListEntry(const std::string& tag);
    void endListEntry();
    std::string& startMember(const QString& name);

    TextSink m_sink;
    /// What the sink has not had yet.
    std::string m_text;
    /// The tag of the array that is open in the document itself and in each open list.
    std::vector<std::string> m_openArrays;
    /// The open elements, all inside the innermost list.
    std::vector<OpenElement> m_elements;
    /// Reused for each value.
    std::string m_escaped;
};

} // namespace tessarine::level
