/*
 * Feeds the file to libogg in chunks and decodes the first packet of each stream until one proves
 * to be Theora. In an Ogg file the pages that begin streams come before all others, so the search
 * ends at the first page that begins none. An invalid size stands for every failure, and
 * getVideoSize turns it into a report.
 */
#include "project/storage/resources/OgvHeaderReader.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/qt/OpenToRead.h"
#include "project/storage/Warnings.h"

#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <theora/theoradec.h>

namespace tessarine::level {

namespace {

constexpr int kChunkBytes = 8192;

/// Invalid when the stream that begins with this page is no Theora.
QSize frameSizeOf(ogg_page& page) {
    ogg_stream_state stream{};
    th_info info;
    th_comment comment;
    // The first header fills only `info`, so this stays null, which th_setup_free accepts.
    th_setup_info* setup = nullptr;
    ogg_stream_init(&stream, ogg_page_serialno(&page));
    th_info_init(&info);
    th_comment_init(&comment);

    ogg_packet packet{};
    QSize size;
    // Only a positive result means that a Theora header was read; a sound stream gives a negative
    // one.
    if (ogg_stream_pagein(&stream, &page) == 0 && ogg_stream_packetout(&stream, &packet) == 1 &&
        th_decode_headerin(&info, &comment, &setup, &packet) > 0)
        size = QSize(static_cast<int>(info.frame_width), static_cast<int>(info.frame_height));

    th_setup_free(setup);
    th_comment_clear(&comment);
    th_info_clear(&info);
    ogg_stream_clear(&stream);
    return size;
}

QSize readHeaders(QFile& file) {
    ogg_sync_state sync{};
    ogg_sync_init(&sync);
    const auto release = qScopeGuard([&] { ogg_sync_clear(&sync); });

    QSize size;
    while (char* buffer = ogg_sync_buffer(&sync, kChunkBytes)) {
        const qint64 count = file.read(buffer, kChunkBytes);
        if (count <= 0)
            break;
        ogg_sync_wrote(&sync, static_cast<long>(count));
        // Anything but 1 means that no whole page is ready, so the next chunk is read.
        for (ogg_page page{}; ogg_sync_pageout(&sync, &page) == 1;) {
            if (!ogg_page_bos(&page))
                return size;
            if (!size.isValid())
                size = frameSizeOf(page);
        }
    }
    // The file ended before a later page came. A size that was already found is dropped, because
    // such a file is cut off.
    return {};
}

} // namespace

OgvHeaderReader::OgvHeaderReader(const QString& path) {
    if (QFile file; openToRead(file, path))
        m_size = readHeaders(file);
}

QSize getVideoSize(const QString& path, Prompts& prompts) {
    if (!checkFileExists(path, prompts) || QFileInfo(path).suffix().toLower() != "ogv")
        return {};
    const OgvHeaderReader reader(path);
    if (!reader.ok())
        reportError(prompts, QObject::tr("File not processed correctly!") + '\n' + path);
    return reader.size();
}

} // namespace tessarine::level
