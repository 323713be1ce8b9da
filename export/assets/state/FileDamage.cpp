#include "export/assets/state/FileDamage.h"

#include "common/files/qt/OpenToRead.h"

#include <QJsonDocument>
#include <QObject>
#include <QScopeGuard>
#include <QXmlStreamReader>
#include <QtEndian>
#include <ogg/ogg.h>

namespace tessarine::exporting {

namespace {

/// What Git leaves in the place of a large file until that is fetched.
constexpr char kPointerStart[] = "version https://git-lfs.github.com/spec/";
constexpr int kChunkBytes = 65536;

/// Whether the file is nothing but pages, the last one whole.
bool isWholeOgg(QFile& file) {
    ogg_sync_state sync{};
    ogg_sync_init(&sync);
    const auto release = qScopeGuard([&] { ogg_sync_clear(&sync); });
    bool hasPage = false;
    while (char* buffer = ogg_sync_buffer(&sync, kChunkBytes)) {
        const qint64 count = file.read(buffer, kChunkBytes);
        if (count <= 0)
            break;
        ogg_sync_wrote(&sync, static_cast<long>(count));
        ogg_page page{};
        long length = 0;
        while ((length = ogg_sync_pageseek(&sync, &page)) > 0)
            hasPage = true;
        // It had to skip something.
        if (length < 0)
            return false;
    }
    return hasPage && sync.returned == sync.fill;
}

/// Whether all tables that the file lists lie in it.
bool isWholeFont(QFile& file) {
    constexpr int kHeaderBytes = 12;
    constexpr int kEntryBytes = 16;
    const QByteArray header = file.read(kHeaderBytes);
    if (header.size() < kHeaderBytes)
        return false;
    // A collection of fonts has another form.
    if (header.startsWith("ttcf"))
        return true;
    const int count = qFromBigEndian<quint16>(header.constData() + 4);
    const QByteArray entries = file.read(count * kEntryBytes);
    bool isWhole = count > 0 && entries.size() == count * kEntryBytes;
    for (int entry = 0; isWhole && entry < entries.size(); entry += kEntryBytes) {
        const qint64 start = qFromBigEndian<quint32>(entries.constData() + entry + 8);
        isWhole = start + qFromBigEndian<quint32>(entries.constData() + entry + 12) <= file.size();
    }
    return isWhole;
}

/// The Viewer forgives other slips, but not a missing end.
bool isWholeXml(QFile& file) {
    QXmlStreamReader reader(&file);
    while (!reader.atEnd())
        reader.readNext();
    return reader.error() != QXmlStreamReader::PrematureEndOfDocumentError;
}

/// As strict as the export, which takes levels and their resources from such files.
bool isWholeJson(QFile& file) {
    return !QJsonDocument::fromJson(file.readAll()).isNull();
}

/// Whether all pages that SQLite has counted lie in the file. An old version left the count as it was.
bool isWholeDatabase(QFile& file) {
    constexpr int kHeaderBytes = 100;
    const QByteArray header = file.read(kHeaderBytes);
    if (header.size() < kHeaderBytes || !header.startsWith("SQLite format 3"))
        return false;
    const bool isCounted = header.mid(24, 4) == header.mid(92, 4);
    // The largest size does not fit, and is written as 1.
    const qint64 pageSize = qFromBigEndian<quint16>(header.constData() + 16);
    const qint64 pages = qFromBigEndian<quint32>(header.constData() + 28);
    return !isCounted || file.size() >= pages * (pageSize == 1 ? 65536 : pageSize);
}

} // namespace

QString damageOf(const QString& path) {
    QFile file;
    if (!openToRead(file, path))
        return {};
    if (file.peek(sizeof(kPointerStart) - 1) == kPointerStart)
        return QObject::tr("only a pointer of Git LFS, whose file was not fetched");
    if (file.size() == 0)
        return QObject::tr("empty");
    for (const auto& [ending, isWhole] : {std::pair{".ogg", &isWholeOgg},
                                          {".ogv", &isWholeOgg},
                                          {".ttf", &isWholeFont},
                                          {".xml", &isWholeXml},
                                          {".json", &isWholeJson},
                                          {".db", &isWholeDatabase}}) {
        if (path.endsWith(ending, Qt::CaseInsensitive) && !isWhole(file))
            return QObject::tr("damaged");
    }
    return {};
}

} // namespace tessarine::exporting
