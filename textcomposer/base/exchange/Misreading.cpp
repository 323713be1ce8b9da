#include "textcomposer/base/exchange/Misreading.h"

#include <QTextCodec>

#include <algorithm>
#include <vector>

namespace tessarine::texts {

namespace {

bool isBeyondAscii(char byte) {
    return static_cast<unsigned char>(byte) > 0x7F;
}

/// The encoding of DOS, which Qt does not always know.
QByteArray inCodePage437(const QString& text) {
    static const QString beyondAscii =
        QStringLiteral(u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐└┴┬├─┼╞╟╚╔╩╦"
                       u"╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0");
    QByteArray bytes;
    for (const QChar sign : text) {
        const int place = sign.unicode() > 0x7F ? 0x80 + beyondAscii.indexOf(sign) : sign.unicode();
        if (place == 0x7F)
            return {};
        bytes += static_cast<char>(place);
    }
    return bytes;
}

/// The text in an encoding. Empty when that lacks a letter.
QByteArray written(const QString& text, const QTextCodec* encoding) {
    if (!encoding)
        return inCodePage437(text);
    const QByteArray bytes = encoding->fromUnicode(text);
    return encoding->toUnicode(bytes) == text ? bytes : QByteArray();
}

/// What spreadsheets offer beside Unicode. A text may look like several of them.
std::vector<const QTextCodec*> knownEncodings() {
    std::vector<const QTextCodec*> encodings{nullptr};
    for (const char* name : {"windows-1250", "windows-1251", "windows-1252", "windows-1253", "windows-1254",
                             "windows-1255", "windows-1256", "windows-1257", "windows-1258", "IBM850",
                             "IBM857",       "IBM866",       "macintosh",    "KOI8-R",       "GBK",
                             "Shift_JIS",    "Big5",         "EUC-KR",       "EUC-JP",       "IBM852"}) {
        if (const QTextCodec* encoding = QTextCodec::codecForName(name))
            encodings.push_back(encoding);
    }
    return encodings;
}

/// What programs write for bytes that an encoding lacks: control codes, the letters that Calc makes of them, and the
/// mark for an unknown letter.
bool isForUnknownByte(QChar sign) {
    const ushort code = sign.unicode();
    return (code >= 0x80 && code < 0xA0) || (code >= 0xF180 && code < 0xF200) || sign == QChar::ReplacementCharacter;
}

/// Whether a sign may stand for bytes that an East Asian encoding lacks, or has for users to fill.
bool isFiller(QChar sign) {
    return QString("\\?\u00A0\u30FB").contains(sign) || sign.category() == QChar::Other_PrivateUse;
}

QString withoutFillers(QString text) {
    text.resize(static_cast<int>(std::remove_if(text.begin(), text.end(), isFiller) - text.begin()));
    return text;
}

/// Whether `bytes` are most of the original's. Encodings of several bytes for a letter may lose some.
bool areMostOf(const QByteArray& original, const QByteArray& bytes, int fillers) {
    const char* place = original.begin();
    for (const char byte : bytes) {
        place = std::find(place, original.end(), byte);
        if (place == original.end())
            return false;
        ++place;
    }
    const auto found = std::ranges::count_if(bytes, isBeyondAscii);
    return found > 0 && 2 * (found + fillers) > std::ranges::count_if(original, isBeyondAscii);
}

/// Whether they make more letters of UTF-8 than bytes that are none.
bool areMostlyLetters(const QByteArray& bytes) {
    const QString text = QString::fromUtf8(bytes);
    const auto unknown = text.count(QChar::ReplacementCharacter);
    return std::ranges::count_if(text, [](QChar sign) { return sign.unicode() > 0x7F; }) > 2 * unknown;
}

} // namespace

void Misreading::compare(const QString& text, const QString& original) {
    static const std::vector<const QTextCodec*> encodings = knownEncodings();
    const QByteArray bytes = original.toUtf8();
    if (text == original || std::ranges::none_of(bytes, isBeyondAscii))
        return;
    const QString letters = withoutFillers(text);
    const int fillers = text.size() - letters.size();
    for (const QTextCodec* encoding : encodings) {
        if (areMostOf(bytes, written(letters, encoding), fillers))
            m_encodings.insert(encoding);
    }
}

bool Misreading::spoiled(const QString& text, const QString& original) const {
    if (std::ranges::any_of(text, isForUnknownByte) && std::ranges::none_of(original, isForUnknownByte))
        return true;
    const QString letters = withoutFillers(text);
    const int fillers = text.size() - letters.size();
    return std::ranges::any_of(m_encodings, [&](const QTextCodec* encoding) {
        const QByteArray bytes = written(letters, encoding);
        return areMostOf(original.toUtf8(), bytes, fillers) || areMostlyLetters(bytes);
    });
}

} // namespace tessarine::texts
