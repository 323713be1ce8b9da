/*
 * Reads XML into a tree of elements and writes such a tree as text. Reading runs over a stream: a
 * recursive reader builds the elements, shares repeated names and short values, and may hand the
 * entries of one list to a callback in place of keeping them. Writing gathers escaped text and
 * passes it on encoded, in pieces where the encoding allows it, and can pull the entries of a list
 * from a callback one by one. Both directions thus handle long lists without holding them whole as
 * a tree.
 */
#include "common/formats/xml/XmlText.h"

#include "common/files/qt/QtFiles.h"

#include <QBuffer>
#include <QHash>
#include <QTextCodec>
#include <QXmlStreamReader>

#include <algorithm>
#include <deque>

namespace tessarine {

namespace {

/// Trees are walked by recursion, so a hostile file must not choose their depth.
constexpr int kDeepestNesting = 500;
/// A text is encoded in pieces that fit the processor's cache.
constexpr int kPieceLength = 16 * 1024;
/// Most values are small numbers. Longer ones seldom repeat.
constexpr int kLongestPooledValue = 4;

/// Lets the thousands of elements of a file share one copy of each text that they repeat.
class TextPool {
public:
    // Each entry remembers which one followed it last. Once "item", "id", "name" and "item" have
    // come in turn, the entries form a ring, and further rounds need one comparison for each text
    // and no hashing. A different text is looked up and becomes the new successor.
    QString get(const QStringRef& text) {
        // The elements of a list are alike, so a text is mostly followed by the same as last time.
        if (!m_last->next || QStringView(m_last->next->text) != text)
            m_last->next = &find(text);
        m_last = m_last->next;
        return m_last->text;
    }
    [[nodiscard]] std::size_t size() const { return m_entries.size(); }

private:
    struct Entry {
        QString text;
        Entry* next = nullptr;
    };

    Entry& find(const QStringRef& text) {
        if (const auto found = m_entryOfText.constFind(text); found != m_entryOfText.cend())
            return **found;
        // A deque does not move its entries when it grows, so the pointers and the keys stay
        // valid. The text is a copy of its own because the reader reuses its buffer, and the key
        // must look into that copy, not into `text`.
        Entry& entry = m_entries.emplace_back(Entry{QString(text.unicode(), text.size())});
        m_entryOfText.insert(entry.text, &entry);
        return entry;
    }

    std::deque<Entry> m_entries;
    /// Each key looks into the text of its entry.
    QHash<QStringView, Entry*> m_entryOfText;
    // Stands before the first text, so that `m_last` is never null. It is no entry and does not
    // count in `size`.
    Entry m_start;
    Entry* m_last = &m_start;
};

/// Builds the tree, aside from those entries of one list of the root that `take` wants.
class TreeReader {
public:
    TreeReader(QXmlStreamReader& reader, const QString& listName, const std::function<bool(const XmlElement&)>& take)
        : m_reader(reader), m_listName(listName), m_take(take) {}

    /// The element whose start tag has just been read.
    std::unique_ptr<XmlElement> readElement(int depth = 0) {
        auto element = std::make_unique<XmlElement>(readName(m_reader.qualifiedName()), readAttributes());
        // The root has depth 0, so depth 501 is the first to fail. The error makes `atEnd` true,
        // which ends the loops of all the calls above.
        if (depth > kDeepestNesting)
            m_reader.raiseError("Elements are nested too deeply.");

        QString text;
        // A nested call consumes its child's end tag, so the end tag seen here is this element's
        // own.
        while (!m_reader.atEnd() && m_reader.readNext() != QXmlStreamReader::EndElement) {
            if (m_reader.isStartElement()) {
                std::unique_ptr<XmlElement> child = readElement(depth + 1);
                // At depth 1 the element is a child of the root, and its own children are the
                // entries offered. One that is taken dies at the end of this round, so `take` must
                // copy whatever it wants to keep.
                if (depth != 1 || element->name() != m_listName || !m_take(*child))
                    element->append(std::move(child));
            } else if (m_reader.isCharacters() && !(m_reader.isWhitespace() && text.isEmpty())) {
                text += m_reader.text();
            }
        }
        // Blanks before the first real text were skipped above. Between children, later blanks are
        // mere indentation and are trimmed off, while an element without children keeps the blanks
        // around its text.
        element->setText(element->children().empty() ? text : text.trimmed());
        return element;
    }

private:
    /// Qt has refused an attribute that stands twice.
    std::vector<XmlElement::Attribute> readAttributes() {
        // Constant, since walking a changeable list would copy it for every element.
        const QXmlStreamAttributes found = m_reader.attributes();
        std::vector<XmlElement::Attribute> attributes;
        attributes.reserve(static_cast<std::size_t>(found.size()));
        for (const QXmlStreamAttribute& attribute : found) {
            const QStringRef value = attribute.value();
            // "true", with 4 characters, is shared; "false", with 5, gets its own copy.
            attributes.push_back({readName(attribute.qualifiedName()),
                                  value.size() <= kLongestPooledValue ? m_values.get(value) : value.toString()});
        }
        return attributes;
    }

    QString readName(const QStringRef& text) {
        // Counted before the lookup: if the pool has grown afterwards, the name is new and needs
        // its check. Known names have passed it already.
        const std::size_t known = m_names.size();
        QString name = m_names.get(text);
        // Qt takes a block of zeros in a damaged file for part of a name, which could not be saved and read again.
        if (m_names.size() > known &&
            std::ranges::any_of(std::as_const(name), [](QChar c) { return c < QChar::Space; }))
            m_reader.raiseError("A name holds a control character.");
        return name;
    }

    QXmlStreamReader& m_reader;
    const QString& m_listName;
    const std::function<bool(const XmlElement&)>& m_take;
    TextPool m_names;
    TextPool m_values;
};

// Collects the output in `m_text` and encodes it only in `flush`. Without a codec it writes UTF-8
// piece by piece; with one, the whole document is encoded at once.
class Writer {
public:
    Writer(const XmlStyle& style, std::function<void(std::string_view)> sink)
        : m_style(style), m_sink(std::move(sink)), m_codec(QTextCodec::codecForName(style.encoding)) {
        if (m_codec && m_codec->name() == "UTF-8")
            m_codec = nullptr;
    }

    // To be called before `write`. The list is recognized by its address, so it must lie in the
    // tree that is written; if it is null, `next` is never called.
    void fillList(const XmlElement* list, const std::function<std::unique_ptr<XmlElement>()>& next) {
        m_list = list;
        m_nextEntry = next;
    }

    void write(const XmlElement& root) {
        if (m_style.byteOrderMark && !m_codec)
            m_sink("\xEF\xBB\xBF");
        if (m_style.declaration) {
            m_text += QString(R"(<?xml version="1.0" encoding="%1"%2?>)")
                          .arg(m_style.encoding, m_style.standaloneNo ? R"( standalone="no")" : "");
            endLine();
        }
        writeElement(root, 0);
        flush();
    }

private:
    void writeElement(const XmlElement& element, int depth) {
        // Another codec may begin each piece with a byte order mark.
        if (!m_codec && m_text.size() > kPieceLength)
            flush();
        indent(depth);
        m_text.append('<').append(element.name());
        for (const auto& [name, value] : element.attributes()) {
            m_text.append(' ').append(name).append(QLatin1String("=\""));
            writeEscaped(value, true);
            m_text.append('"');
        }
        // The list counts as a parent even without children in the tree, since its entries are yet
        // to come.
        const bool isParent = !element.children().empty() || &element == m_list;
        if (!isParent && element.text().isEmpty()) {
            m_text.append(QLatin1String("/>"));
            return endLine();
        }
        m_text.append('>');
        // Text goes before all children, wherever it once stood among them. The line break added
        // after it is trimmed off when the file is read again.
        writeEscaped(element.text(), false);
        if (isParent) {
            endLine();
            for (const auto& child : element.children())
                writeElement(*child, depth + 1);
            if (&element == m_list)
                writeListEntries(depth + 1);
            indent(depth);
        }
        m_text.append(QLatin1String("</")).append(element.name()).append('>');
        endLine();
    }

    void writeListEntries(int depth) {
        while (const std::unique_ptr<XmlElement> entry = m_nextEntry())
            writeElement(*entry, depth);
    }

    void flush() {
        const QByteArray bytes = m_codec ? m_codec->fromUnicode(m_text) : m_text.toUtf8();
        m_sink({bytes.constData(), static_cast<std::size_t>(bytes.size())});
        // Unlike `clear`, this keeps the memory for the next piece.
        m_text.resize(0);
    }

    void writeEscaped(const QString& value, bool inAttribute) {
        for (int i = 0; i < value.size(); ++i) {
            const QChar c = value[i];
            // Both halves form one character, so a codec gets a single reference for them: D83D
            // and DE00 become number 128512. Halves that stand alone are dropped by
            // `writeCharacter`.
            if (c.isHighSurrogate() && i + 1 < value.size() && value[i + 1].isLowSurrogate()) {
                const QChar low = value[++i];
                if (m_codec)
                    writeReference(QChar::surrogateToUcs4(c, low));
                else
                    m_text.append(c).append(low);
            } else {
                writeCharacter(c, inAttribute);
            }
        }
    }

    // The order matters. Entities come first; then carriage returns, and in attributes also line
    // breaks and tabs, become references, because a parser would turn them into other white space.
    // Next, characters that XML 1.0 forbids are left out, and last come those that the codec
    // cannot encode.
    void writeCharacter(QChar c, bool inAttribute) {
        const char16_t code = c.unicode();
        if (const char* entity = entityOf(code, inAttribute))
            m_text.append(QLatin1String(entity));
        else if (code == '\r' || ((code == '\n' || code == '\t') && inAttribute))
            writeReference(code);
        else if ((code < ' ' && code != '\n' && code != '\t') || c.isSurrogate() || code >= 0xFFFE)
            return;
        else if (m_codec && code > 0x7F && !m_codec->canEncode(c))
            writeReference(code);
        else
            m_text.append(c);
    }

    static const char* entityOf(char16_t code, bool inAttribute) {
        switch (code) {
        case '&':
            return "&amp;";
        case '<':
            return "&lt;";
        case '>':
            return "&gt;";
        case '"':
            return inAttribute ? "&quot;" : nullptr;
        default:
            return nullptr;
        }
    }

    void writeReference(uint code) { m_text.append(QString("&#%1;").arg(code)); }

    // An indent of 2 at depth 3 adds 6 blanks.
    void indent(int depth) {
        if (m_style.indent > 0)
            m_text.resize(m_text.size() + depth * m_style.indent, ' ');
    }

    // An indent of 0 still breaks lines; a negative one puts everything on one line.
    void endLine() {
        if (m_style.indent >= 0)
            m_text.append('\n');
    }

    const XmlStyle& m_style;
    std::function<void(std::string_view)> m_sink;
    /// Null for UTF-8.
    QTextCodec* m_codec;
    /// What the sink has not had yet.
    QString m_text;
    const XmlElement* m_list = nullptr;
    std::function<std::unique_ptr<XmlElement>()> m_nextEntry;
};

} // namespace

std::unique_ptr<XmlElement> parseXml(const QByteArray& text, XmlError* error) {
    // No element has an empty name, so the empty `take` is never called.
    return parseXmlList(text, {}, {}, error);
}

std::unique_ptr<XmlElement> parseXmlList(const QByteArray& text, const QString& listName,
                                         const std::function<bool(const XmlElement&)>& take, XmlError* error) {
    // Given the bytes themselves, the reader would decode them all at once.
    QBuffer buffer;
    buffer.setData(text);
    buffer.open(QIODevice::ReadOnly);
    return parseXmlList(buffer, listName, take, error);
}

std::unique_ptr<XmlElement> parseXmlList(QIODevice& text, const QString& listName,
                                         const std::function<bool(const XmlElement&)>& take, XmlError* error) {
    QXmlStreamReader reader(&text);
    // Names keep their prefix, as in "a:b", and the prefix needs no declaration.
    reader.setNamespaceProcessing(false);
    TreeReader tree(reader, listName, take);
    std::unique_ptr<XmlElement> root;
    // Goes on past the root's end, so that whatever wrongly follows it is noticed as an error.
    while (!reader.atEnd()) {
        if (reader.readNext() == QXmlStreamReader::StartElement)
            root = tree.readElement();
    }
    // After an error the root may exist but be incomplete, so it is dropped.
    if (root && !reader.hasError())
        return root;
    if (error)
        *error = {reader.errorString(), static_cast<int>(reader.lineNumber()), static_cast<int>(reader.columnNumber())};
    return nullptr;
}

Result<std::unique_ptr<XmlElement>> readXmlFile(const QString& path) {
    const Result<QByteArray> text = readFile(path);
    if (!text)
        return text.failure();
    XmlError error;
    if (std::unique_ptr<XmlElement> root = parseXml(*text, &error))
        return root;
    return failure(QString("%1, line %2, column %3: %4")
                       .arg(path, QString::number(error.line), QString::number(error.column), error.message));
}

QByteArray toXml(const XmlElement& root, const XmlStyle& style) {
    QByteArray text;
    Writer(style, [&](std::string_view piece) {
        text.append(piece.data(), static_cast<int>(piece.size()));
    }).write(root);
    return text;
}

void writeXmlList(const XmlElement& root, const QString& listName,
                  const std::function<std::unique_ptr<XmlElement>()>& next,
                  const std::function<void(std::string_view)>& sink) {
    // Declared before the writer, which keeps only a reference to it.
    const XmlStyle style;
    Writer writer(style, sink);
    writer.fillList(root.child(listName), next);
    writer.write(root);
}

} // namespace tessarine
