/*
 * Reads project and base files into an element tree and writes them back, carrying the XML
 * declaration and the document type beside the tree. `read` notes the state of the file along with
 * its content, a successful `write` renews that note, and `hasSuccessor` checks the disk against
 * it.
 */
#include "assetcomposer/base/XmlDocument.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QBuffer>
#include <QXmlStreamReader>

namespace tessarine::assets {

namespace {

QString doctypeOf(QByteArray text) {
    QBuffer buffer(&text);
    buffer.open(QIODevice::ReadOnly);
    // A document type can only stand before the root element, so the search ends there and never
    // scans the body.
    for (QXmlStreamReader reader(&buffer); !reader.atEnd() && reader.readNext() != QXmlStreamReader::StartElement;) {
        if (reader.isDTD())
            return reader.text().toString().trimmed();
    }
    return {};
}

} // namespace

Result<XmlDocument> XmlDocument::read(const QString& path, const QString& rootName) {
    // Taken before the text is read: if somebody writes in between, the file counts as outdated
    // instead of the change going unnoticed.
    const KnownFile known = KnownFile::of(path);
    const Result<QByteArray> text = readFile(path);
    if (!text)
        return text.failure();
    XmlError error;
    std::unique_ptr<XmlElement> root = parseXml(*text, &error);
    if (!root)
        return failure(QString("%1, line %2: %3").arg(path, QString::number(error.line), error.message));
    if (root->name() != rootName)
        return failure(QString("%1 has no \"%2\" element").arg(path, rootName));
    return XmlDocument{std::move(root), text->startsWith("<?xml") || text->startsWith("\xEF\xBB\xBF<?xml"),
                       doctypeOf(*text), known};
}

Status XmlDocument::write(const QString& path, bool byteOrderMark) {
    QByteArray text = toXml(*root, {.declaration = hasDeclaration, .byteOrderMark = byteOrderMark});
    // The document type must stand directly before the root's start tag, after any declaration.
    if (!doctype.isEmpty())
        text.insert(text.indexOf('<' + root->name().toUtf8()), doctype.toUtf8() + '\n');
    const Status written = writeFile(path, text);
    // After a failed write the old note stays.
    if (written)
        file = {path, FileVersion::ofWritten(path, text)};
    return written;
}

bool XmlDocument::hasSuccessor() const {
    return file.isOutdated() && read(file.path, root->name());
}

const XmlElement::Children& elementsOf(const XmlElement& element, const QString& section) {
    static const XmlElement::Children none;
    const XmlElement* found = element.child(section);
    return found ? found->children() : none;
}

void writeFlag(XmlElement& element, const QString& attribute, bool on) {
    if (on)
        element.setAttribute(attribute, 1);
    else
        element.removeAttribute(attribute);
}

} // namespace tessarine::assets
