#include "textcomposer/base/exchange/Misreading.h"

#include <QTextCodec>

#include <algorithm>
#include <vector>

namespace tessarine::texts {

struct Encoding {
    /// For one of several bytes for a letter.
    const QTextCodec* codec = nullptr;
    /// Otherwise the letters for its bytes from 0x80 on.
    QString beyondAscii = {};
};

namespace {

constexpr QChar kFixedBlank = u'\u00A0';

bool isBeyondAscii(QChar sign) {
    return sign.unicode() > 0x7F;
}

bool isHighByte(char byte) {
    return static_cast<unsigned char>(byte) > 0x7F;
}

/// What programs write for bytes that an encoding lacks: control codes, the letters that Calc makes of them, and the
/// mark for an unknown letter.
bool isForUnknownByte(QChar sign) {
    const ushort code = sign.unicode();
    return (code >= 0x80 && code < 0xA0) || (code >= 0xF180 && code < 0xF200) || sign == QChar::ReplacementCharacter;
}

/// The bytes that a program has read as `text`, letter by letter. Empty when no byte stands for a letter of it. Fixed
/// blanks may have become plain ones, or have gone from the end.
QByteArray bytesReadAs(const QString& text, const QString& beyondAscii) {
    const int blank = beyondAscii.indexOf(kFixedBlank);
    const bool mayEndLetters = blank >= 0 && blank < 0x40;
    QByteArray bytes;
    int missing = 0;
    const auto add = [&](QChar sign) {
        const int place = isBeyondAscii(sign) ? beyondAscii.indexOf(sign) : -1;
        const int byte = place < 0 ? sign.unicode() & 0xFF : 0x80 + place;
        missing = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : byte >= 0xC0 ? 1 : byte >= 0x80 ? std::max(missing - 1, 0) : 0;
        bytes += static_cast<char>(byte);
        return place >= 0 || !isBeyondAscii(sign) || (isForUnknownByte(sign) && sign != QChar::ReplacementCharacter);
    };
    for (const QChar sign : text) {
        if (sign == '?' && missing > 0)
            --missing;
        else if (!add(sign == ' ' && missing > 0 && mayEndLetters ? kFixedBlank : sign))
            return {};
    }
    if (missing == 1 && mayEndLetters)
        add(kFixedBlank);
    return bytes;
}

/// Whether a sign may stand for bytes that an East Asian encoding lacks, or has for users to fill.
bool isFiller(QChar sign) {
    return QString("\\?\u00A0\u30FB").contains(sign) || sign.category() == QChar::Other_PrivateUse;
}

QString withoutFillers(QString text) {
    text.resize(static_cast<int>(std::remove_if(text.begin(), text.end(), isFiller) - text.begin()));
    return text;
}

/// The text in an encoding. Empty when that lacks a letter.
QByteArray written(const QString& text, const Encoding& encoding) {
    if (!encoding.codec)
        return bytesReadAs(text, encoding.beyondAscii);
    const QString letters = withoutFillers(text);
    const QByteArray bytes = encoding.codec->fromUnicode(letters);
    return encoding.codec->toUnicode(bytes) == letters ? bytes : QByteArray();
}

/// What spreadsheets offer beside Unicode. A text may look like several of them.
std::vector<Encoding> findEncodings() {
    // Those of DOS, which Qt does not always know.
    std::vector<Encoding> encodings{
        {.beyondAscii = QStringLiteral(u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐└┴┬├─┼╞╟╚╔╩╦"
                                       u"╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0")},
        {.beyondAscii = QStringLiteral(u"ÇüéâäůćçłëŐőîŹÄĆÉĹĺôöĽľŚśÖÜŤťŁ×čáíóúĄąŽžĘę¬źČş«»░▒▓│┤ÁÂĚŞ╣║╗╝Żż┐└┴┬├─┼Ăă╚╔╩╦"
                                       u"╠═╬¤đĐĎËďŇÍÎě┘┌█▄ŢŮ▀ÓßÔŃńňŠšŔÚŕŰýÝţ´\u00AD˝˛ˇ˘§÷¸°¨˙űŘř■\u00A0")}};
    const QByteArray names =
        "windows-1250 windows-1251 windows-1252 windows-1253 windows-1254 windows-1255 windows-1256 "
        "windows-1257 windows-1258 ISO-8859-2 ISO-8859-5 ISO-8859-15 KOI8-R KOI8-U IBM775 IBM850 "
        "IBM857 IBM862 IBM866 macintosh x-mac-centraleurroman x-mac-cyrillic";
    for (const QByteArray& name : names.split(' ')) {
        const QTextCodec* codec = QTextCodec::codecForName(name);
        QString letters;
        for (int byte = 0x80; codec && byte <= 0xFF; ++byte)
            letters += codec->toUnicode(QByteArray(1, static_cast<char>(byte)));
        if (codec)
            encodings.push_back({.beyondAscii = letters});
    }
    for (const char* name : {"GBK", "GB18030", "Shift_JIS", "Big5", "Big5-HKSCS", "EUC-KR", "EUC-JP"}) {
        if (const QTextCodec* codec = QTextCodec::codecForName(name))
            encodings.push_back({.codec = codec});
    }
    return encodings;
}

int fillersIn(const QString& text) {
    return static_cast<int>(std::ranges::count_if(text, isFiller));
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
    const auto found = std::ranges::count_if(bytes, isHighByte);
    return found > 0 && 2 * (found + fillers) > std::ranges::count_if(original, isHighByte);
}

/// Whether reading the original in an encoding, once or twice, gives the text.
bool makes(const Encoding& encoding, const QString& text, const QByteArray& original) {
    const QByteArray once = written(text, encoding);
    return areMostOf(original, once, fillersIn(text)) ||
           areMostOf(original, written(QString::fromUtf8(once), encoding), fillersIn(text));
}

/// Whether they make more letters of UTF-8 than bytes that are none.
bool areMostlyLetters(const QByteArray& bytes) {
    const QString text = QString::fromUtf8(bytes);
    const auto unknown = text.count(QChar::ReplacementCharacter);
    return std::ranges::count_if(text, isBeyondAscii) > 2 * unknown;
}

/// How many letters beyond ASCII they have as UTF-8; none when they are something else.
int lettersIn(const QByteArray& bytes) {
    const QString text = QString::fromUtf8(bytes);
    return text.contains(QChar::ReplacementCharacter)
               ? 0
               : static_cast<int>(
                     std::ranges::count_if(text.toStdU32String(), [](char32_t letter) { return letter > 0x7F; }));
}

} // namespace

void Misreading::compare(const QString& text, const QString& original) {
    static const std::vector<Encoding> encodings = findEncodings();
    if (text == original || std::ranges::none_of(text, isBeyondAscii))
        return;
    const QByteArray bytes = original.toUtf8();
    for (const Encoding& encoding : encodings) {
        const int letters = lettersIn(written(text, encoding));
        // So many are no chance.
        if (makes(encoding, text, bytes) || letters >= (encoding.codec ? 10 : 5))
            m_encodings.insert(&encoding);
        // Nor are a few, where every text of the file has some and nothing else.
        int& total = m_letterCounts.try_emplace(&encoding, 0).first->second;
        total = letters == 0 || total < 0 || encoding.codec ? -1 : total + letters;
    }
    learnLetters(text, bytes);
}

void Misreading::learnLetters(const QString& text, const QByteArray& original) {
    if (text.size() != original.size())
        return;
    std::map<char, QChar> letters;
    QByteArray highBytes;
    for (int i = 0; i < text.size(); ++i) {
        const QChar sign = text[i] == ' ' && isHighByte(original[i]) ? kFixedBlank : text[i];
        if (!isHighByte(original[i]) && sign == original[i])
            continue;
        if (!isHighByte(original[i]) || !isBeyondAscii(sign) ||
            letters.try_emplace(original[i], sign).first->second != sign)
            return;
        highBytes += original[i];
    }
    // Somebody may have changed the same word in many places.
    if (!m_learntFrom.insert(highBytes).second)
        return;
    for (const auto& [byte, sign] : letters)
        ++m_letters[byte][sign];
}

QString Misreading::learntLetters() const {
    QString letters(0x80, QChar());
    int agreeing = 0;
    int others = 0;
    for (const auto& [byte, signs] : m_letters) {
        const auto& [sign, times] =
            *std::ranges::max_element(signs, {}, [](const auto& entry) { return entry.second; });
        for (const auto& [other, otherTimes] : signs)
            others += other == sign ? 0 : otherTimes;
        (letters.contains(sign) ? others : agreeing) += times - 1;
        letters[byte & 0x7F] = sign;
    }
    // A few changed texts may agree by chance.
    return agreeing > 8 && agreeing > 8 * others ? letters : QString();
}

bool Misreading::spoiled(const QString& text, const QString& original) const {
    if (std::ranges::any_of(text, isForUnknownByte) && std::ranges::none_of(original, isForUnknownByte))
        return true;
    if (std::ranges::none_of(text, isBeyondAscii))
        return false;
    const QString letters = learntLetters();
    constexpr int kNoChance = 3;
    return (!letters.isEmpty() && areMostlyLetters(bytesReadAs(text, letters))) ||
           std::ranges::any_of(m_letterCounts, [](const auto& entry) { return entry.second >= kNoChance; }) ||
           std::ranges::any_of(m_encodings, [&](const Encoding* encoding) {
               return makes(*encoding, text, original.toUtf8()) || areMostlyLetters(written(text, *encoding));
           });
}

} // namespace tessarine::texts
