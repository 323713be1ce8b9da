#include "textcomposer/base/exchange/Misreading.h"

#include <QTextCodec>

#include <algorithm>
#include <vector>

namespace tessarine::texts {

struct Encoding {
    const QTextCodec* codec = nullptr;
    /// Without one, the letters for the bytes from 0x80 on.
    QString letters = {};

    [[nodiscard]] QString read(const QByteArray& bytes) const {
        if (codec)
            return codec->toUnicode(bytes);
        QString text = QString::fromLatin1(bytes);
        for (QChar& sign : text)
            sign = sign.unicode() > 0x7F ? letters[sign.unicode() & 0x7F] : sign;
        return text;
    }

    /// A letter that it lacks is taken for one that another program has shown for a byte inside a letter of UTF-8.
    [[nodiscard]] QByteArray written(const QString& text) const {
        if (codec) {
            QTextCodec::ConverterState state(QTextCodec::ConvertInvalidToNull);
            return codec->fromUnicode(text.constData(), text.size(), &state).replace('\0', '\x80');
        }
        QByteArray bytes;
        for (const QChar sign : text)
            bytes +=
                sign.unicode() > 0x7F ? static_cast<char>(0x80 + std::max(letters.indexOf(sign), 0)) : sign.toLatin1();
        return bytes;
    }
};

namespace {

/// The same for all signs that programs do not agree about: those for bytes that an encoding lacks, blanks, and what
/// Unicode has twice.
QChar comparable(QChar sign) {
    const bool isForUnknownByte =
        (sign.unicode() >= 0x80 && sign.unicode() < 0xA0) || sign.category() == QChar::Other_PrivateUse;
    return isForUnknownByte || sign.isSpace() || QStringView(u"\\\u00B5\u03BC").contains(sign)
               ? QChar(QChar::ReplacementCharacter)
               : sign;
}

/// Whether they are the same, with a letter that all programs agree about.
bool isSame(const QString& text, const QString& other) {
    return std::ranges::equal(text, other, {}, comparable, comparable) && std::ranges::any_of(text, [](QChar sign) {
               return sign.unicode() > 0x7F && comparable(sign) != QChar::ReplacementCharacter;
           });
}

/// What spreadsheets offer beside Unicode.
const std::vector<Encoding>& encodings() {
    static const std::vector<Encoding> all = [] {
        // Those of DOS, which Qt does not always know.
        std::vector<Encoding> found{
            {.letters = QStringLiteral(u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐└┴┬├─┼╞╟╚╔╩╦"
                                       u"╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0")},
            {.letters = QStringLiteral(u"ΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΤΥΦΧΨΩαβγδεζηθικλμνξοπρσςτυφχψ░▒▓│┤╡╢╖╕╣║╗╝╜╛┐└┴┬├─┼╞╟╚╔╩╦"
                                       u"╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀ωάέήϊίόύϋώΆΈΉΊΌΎΏ±≥≤ΪΫ÷≈°∙·√ⁿ²■\u00A0")},
            {.letters = QStringLiteral(u"ÇüéâäůćçłëŐőîŹÄĆÉĹĺôöĽľŚśÖÜŤťŁ×čáíóúĄąŽžĘę¬źČş«»░▒▓│┤ÁÂĚŞ╣║╗╝Żż┐└┴┬├─┼Ăă╚╔╩╦"
                                       u"╠═╬¤đĐĎËďŇÍÎě┘┌█▄ŢŮ▀ÓßÔŃńňŠšŔÚŕŰýÝţ´\u00AD˝˛ˇ˘§÷¸°¨˙űŘř■\u00A0")}};
        const QByteArray names =
            "IBM775 IBM850 IBM855 IBM857 IBM860 IBM861 IBM862 IBM863 IBM864 IBM865 IBM866 IBM869 ISO-8859-1 ISO-8859-2 "
            "ISO-8859-3 ISO-8859-4 ISO-8859-5 ISO-8859-6 ISO-8859-7 ISO-8859-8 ISO-8859-9 ISO-8859-10 ISO-8859-13 "
            "ISO-8859-14 ISO-8859-15 KOI8-R KOI8-U TIS-620 macintosh x-mac-centraleurroman x-mac-cyrillic x-mac-greek "
            "x-mac-turkish windows-1250 windows-1251 windows-1252 windows-1253 windows-1254 windows-1255 windows-1256 "
            "windows-1257 windows-1258 GBK GB18030 Big5 Big5-HKSCS Shift_JIS EUC-JP EUC-KR windows-949";
        for (const QByteArray& name : names.split(' ')) {
            if (const QTextCodec* codec = QTextCodec::codecForName(name))
                found.push_back({.codec = codec});
        }
        return found;
    }();
    return all;
}

/// Whether reading the original in an encoding gives the text, though another program may have misread it before.
bool makes(const Encoding& encoding, const QString& text, const QString& original) {
    return isSame(text, encoding.read(original.toUtf8())) ||
           std::ranges::any_of(encodings(), [&](const Encoding& before) {
               return isSame(text, encoding.read(before.read(original.toUtf8()).toUtf8()));
           });
}

bool isUtf8(const QByteArray& bytes) {
    const QString text = QString::fromUtf8(bytes);
    return text.size() < bytes.size() && !text.contains(QChar::ReplacementCharacter);
}

/// Whether a text is one of UTF-8 that was read in an encoding. A fixed blank may have become a plain one, and a letter
/// may have been lost when that was done before.
bool isMisread(const Encoding& encoding, const QString& text) {
    QByteArray bytes = encoding.written(text);
    return isUtf8(bytes) || bytes.contains("\uFFFD") || isUtf8(bytes.replace("  ", "\xA0 "));
}

} // namespace

Misreading::Readers& Misreading::readersOf(const QString& letter) {
    Readers& readers = m_readers[letter.toUtf8().left(2)];
    if (readers.empty()) {
        std::set<QString> shown{letter};
        for (const Encoding& encoding : encodings())
            shown.insert(encoding.read(letter.toUtf8()).left(1));
        for (const QString& sign : shown) {
            for (const Encoding& encoding : encodings())
                readers[comparable(encoding.read(sign.toUtf8()).front())].insert(&encoding);
        }
    }
    return readers;
}

void Misreading::compare(const QString& text, const QString& original) {
    const auto letter = std::ranges::find_if(original, [](QChar sign) { return sign.unicode() > 0x7F; });
    const int place = static_cast<int>(letter - original.begin());
    if (place >= std::min(text.size(), original.size()) || spoiled(text, original))
        return;
    const QString first = original.mid(place, original[place].isHighSurrogate() ? 2 : 1);
    for (const Encoding* encoding : readersOf(first)[comparable(text[place])]) {
        if (makes(*encoding, text, original))
            m_proven.insert(encoding);
    }
}

bool Misreading::spoiled(const QString& text, const QString& original) const {
    return std::ranges::any_of(m_proven, [&](const Encoding* encoding) {
        return isMisread(*encoding, text) || makes(*encoding, text, original);
    });
}

} // namespace tessarine::texts
