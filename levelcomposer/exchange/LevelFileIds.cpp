/*
 * Replaces resource and text ids in the XML files of a folder with their new values, editing the
 * text in place. Files are handled one by one, and a failure leaves the earlier ones changed. A
 * second run could map new ids again.
 */
#include "levelcomposer/exchange/LevelFileIds.h"

#include "common/files/qt/FilesWithin.h"
#include "common/files/qt/QtFiles.h"

#include <QRegularExpression>

namespace tessarine::level {

namespace {

/// Works on the text, because a parser would lose the comments and the lines of a field.
QString renumbered(const QString& text, const QString& attributes, const IdMap& newIds) {
    // \K keeps the name and quote out of the match, so only digits are replaced. A value such as
    // "12,13" does not match.
    const QRegularExpression reference(QString(R"(\s(?:%1)\s*=\s*["']\K\d+(?=["']))").arg(attributes));
    QString result;
    int end = 0;
    for (auto found = reference.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch id = found.next();
        const int number = id.captured().toInt();
        // Looks up the original number once: with 5 to 7 and 7 to 9, a 5 becomes 7. Unmapped ids
        // stay.
        result += text.mid(end, id.capturedStart() - end) + QString::number(newIds.value(number, number));
        end = id.capturedEnd();
    }
    return result + text.mid(end);
}

} // namespace

Status renumberLevelFiles(const QString& folder, const IdMap& resourceIds, const IdMap& textIds) {
    for (const QString& path : filesWithin(folder)) {
        if (!path.endsWith(".xml", Qt::CaseInsensitive))
            continue;
        const Result<QByteArray> bytes = readFile(path);
        if (!bytes)
            return failure(reasonOf(bytes));
        // Latin-1 keeps every byte, whatever the file's encoding.
        const QString text = QString::fromLatin1(*bytes);
        const QString pictures = renumbered(text, "clipBgs|clipImgs|clipKeys|clipImgBg|res", resourceIds);
        const QString all = renumbered(pictures, "txtID", textIds);
        if (all == text)
            continue;
        if (const Status written = writeFile(path, all.toLatin1(), Durability::Derived); !written)
            return written;
    }
    return {};
}

} // namespace tessarine::level
