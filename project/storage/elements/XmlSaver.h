#pragma once

#include "project/storage/elements/Saver.h"

#include <QByteArray>

#include <vector>

namespace tessarine::level {

/// Indented XML, with the declaration of every file of a project.
class XmlSaver : public Saver {
public:
    explicit XmlSaver(TextSink sink);

    void startElement(const QString& name) override;
    void writeAttribute(const QString& name, const QString& value, ValueKind kind = ValueKind::Text) override;
    void writeIntAttribute(const QString& name, int value) override;
    void writeText(const QString& line) override;
    void endElement() override;

private:
    struct OpenElement {
        QString name;
        bool hasContent = false;
    };

    void startLine(std::size_t indentLevels);

    TextSink m_sink;
    /// What the sink has not had yet.
    std::string m_text;
    std::vector<OpenElement> m_open;
};

/// The text of the document that `save` writes.
[[nodiscard]] QByteArray xmlText(const std::function<void(Saver&)>& save);

} // namespace tessarine::level
