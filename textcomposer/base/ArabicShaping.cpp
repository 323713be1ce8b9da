#include "textcomposer/base/ArabicShaping.h"

#include <QHash>
#include <QStringList>

#include <algorithm>

namespace tessarine::texts {

namespace {

struct Letter {
    char16_t base, final, initial, medial, isolated;
    bool joinsNext;
};

constexpr Letter kArabicLetterForms[] = {
    {0x0630, 0xFEAC, 0xFEAB, 0xFEAC, 0xFEAB, false}, // thal
    {0x062F, 0xFEAA, 0xFEA9, 0xFEAA, 0xFEA9, false}, // dal
    {0x062C, 0xFE9E, 0xFE9F, 0xFEA0, 0xFE9D, true},  // jeem
    {0x062D, 0xFEA2, 0xFEA3, 0xFEA4, 0xFEA1, true},  // hah
    {0x062E, 0xFEA6, 0xFEA7, 0xFEA8, 0xFEA5, true},  // khah
    {0x0647, 0xFEEA, 0xFEEB, 0xFEEC, 0xFEE9, true},  // heh
    {0x0639, 0xFECA, 0xFECB, 0xFECC, 0xFEC9, true},  // ain
    {0x063A, 0xFECE, 0xFECF, 0xFED0, 0xFECD, true},  // ghain
    {0x0641, 0xFED2, 0xFED3, 0xFED4, 0xFED1, true},  // feh
    {0x0642, 0xFED6, 0xFED7, 0xFED8, 0xFED5, true},  // qaf
    {0x062B, 0xFE9A, 0xFE9B, 0xFE9C, 0xFE99, true},  // theh
    {0x0635, 0xFEBA, 0xFEBB, 0xFEBC, 0xFEB9, true},  // sad
    {0x0636, 0xFEBE, 0xFEBF, 0xFEC0, 0xFEBD, true},  // dad
    {0x0637, 0xFEC2, 0xFEC3, 0xFEC4, 0xFEC1, true},  // tah
    {0x0643, 0xFEDA, 0xFEDB, 0xFEDC, 0xFED9, true},  // kaf
    {0x0645, 0xFEE2, 0xFEE3, 0xFEE4, 0xFEE1, true},  // meem
    {0x0646, 0xFEE6, 0xFEE7, 0xFEE8, 0xFEE5, true},  // noon
    {0x062A, 0xFE96, 0xFE97, 0xFE98, 0xFE95, true},  // teh
    {0x0627, 0xFE8E, 0xFE8D, 0xFE8E, 0xFE8D, false}, // alef
    {0x0644, 0xFEDE, 0xFEDF, 0xFEE0, 0xFEDD, true},  // lam
    {0x0628, 0xFE90, 0xFE91, 0xFE92, 0xFE8F, true},  // beh
    {0x064A, 0xFEF2, 0xFEF3, 0xFEF4, 0xFEF1, true},  // yeh
    {0x0633, 0xFEB2, 0xFEB3, 0xFEB4, 0xFEB1, true},  // seen
    {0x0634, 0xFEB6, 0xFEB7, 0xFEB8, 0xFEB5, true},  // sheen
    {0x0638, 0xFEC6, 0xFEC7, 0xFEC8, 0xFEC5, true},  // zah
    {0x0632, 0xFEB0, 0xFEAF, 0xFEB0, 0xFEAF, false}, // zain
    {0x0625, 0xFE88, 0xFE87, 0xFE88, 0xFE87, false}, // alef with hamza below
    {0x06A9, 0xFB8F, 0xFB90, 0xFB91, 0xFB8E, true},  // keheh
    {0x06AF, 0xFB93, 0xFB94, 0xFB95, 0xFB92, true},  // gaf
    {0x0698, 0xFB8B, 0xFB8A, 0xFB8B, 0xFB8A, false}, // jeh
    {0x0686, 0xFB7B, 0xFB7C, 0xFB7D, 0xFB7A, true},  // tcheh
    {0x067E, 0xFB57, 0xFB58, 0xFB59, 0xFB56, true},  // peh
    {0x0648, 0xFEEE, 0xFEED, 0xFEEE, 0xFEED, false}, // waw
    {0x0629, 0xFE94, 0xFE93, 0xFE93, 0xFE93, false}, // teh marbuta
    {0x0649, 0xFEF0, 0xFEF3, 0xFEF4, 0xFEEF, true},  // alef maksura
    {0x0631, 0xFEAE, 0xFEAD, 0xFEAE, 0xFEAD, false}, // reh
    {0x0624, 0xFE86, 0xFE85, 0xFE86, 0xFE85, false}, // waw with hamza above
    {0x0621, 0xFE80, 0xFE80, 0xFE80, 0xFE80, false}, // hamza
    {0x0626, 0xFE8A, 0xFE8B, 0xFE8C, 0xFE89, true},  // yeh with hamza above
    {0x0623, 0xFE84, 0xFE83, 0xFE84, 0xFE83, false}, // alef with hamza above
    {0x0622, 0xFE82, 0xFE81, 0xFE82, 0xFE81, false}, // alef with madda above
    {0x06CC, 0xFBFD, 0xFBFE, 0xFBFF, 0xFBFC, true},  // farsi yeh
};

struct Ligature {
    QStringView sequence;
    QStringView character;
};

constexpr Ligature kArabicLigatures[] = {
    {u"\uFEDF\uFE8E", u"\uFEFB"},
    {u"\uFEE0\uFE8E", u"\uFEFC"},
    {u"\uFEDF\uFE88", u"\uFEF9"},
    {u"\uFEE0\uFE88", u"\uFEFA"},
    {u"\uFEDF\uFE84", u"\uFEF7"},
    {u"\uFEE0\uFE84", u"\uFEF8"},
    {u"\u0627\uFEDF\uFEE0\uFEEA", u"\uFDF2"},
};

constexpr std::pair<char16_t, char16_t> kArabicRanges[] = {
    {0x0601, 0x06FE}, {0x0751, 0x077E}, {0x08A1, 0x08FE}, {0xFB51, 0xFDFE}, {0xFE71, 0xFEFE}, {u':', u':'},
};

/// The first letter that has the character among its forms, or null.
const Letter* letterOf(QChar character) {
    static const auto letters = [] {
        QHash<QChar, const Letter*> all;
        for (const Letter& letter : kArabicLetterForms) {
            for (const char16_t form : {letter.base, letter.final, letter.initial, letter.medial, letter.isolated})
                all.insert(form, all.value(form, &letter));
        }
        return all;
    }();
    return letters.value(character);
}

bool isArabicChar(QChar character) {
    return std::ranges::any_of(kArabicRanges, [code = character.unicode()](const auto& range) {
        return code >= range.first && code <= range.second;
    });
}

void replaceAll(QString& text, QStringView from, QStringView to) {
    text.replace(from.data(), static_cast<int>(from.size()), to.data(), static_cast<int>(to.size()));
}

QString joinLetters(QString text) {
    for (const Ligature& ligature : kArabicLigatures)
        replaceAll(text, ligature.character, ligature.sequence);

    const Letter* previous = nullptr;
    bool previousIsJoined = false;
    for (int i = 0; i < text.size(); ++i) {
        const Letter* letter = letterOf(text.at(i));
        const bool joined = letter && previous && previous->joinsNext;
        if (joined)
            text[i - 1] = QChar(previousIsJoined ? previous->medial : previous->initial);
        if (letter)
            text[i] = QChar(joined ? letter->final : letter->base);
        previous = letter;
        previousIsJoined = joined;
    }

    for (const Ligature& ligature : kArabicLigatures)
        replaceAll(text, ligature.sequence, ligature.character);
    return text;
}

/// Reverses by characters, so that one made of two code units stays whole.
QString reversed(const QString& word) {
    QVector<uint> characters = word.toUcs4();
    std::ranges::reverse(characters);
    return QString::fromUcs4(characters.constData(), characters.size());
}

/// Words of other scripts gather, in their own order, where the first of them stands.
QString orderWords(const QString& part) {
    QStringList words;
    int otherScript = -1;
    for (const QString& word : part.split(' ', Qt::SkipEmptyParts)) {
        if (isArabicChar(word.front())) {
            words << reversed(word);
        } else if (otherScript < 0) {
            otherScript = words.size();
            words << word;
        } else {
            words[otherScript] += ' ' + word;
        }
    }
    std::ranges::reverse(words);
    return words.join(' ');
}

} // namespace

QString shapeArabic(const QString& text) {
    QStringList parts;
    for (const QString& part : joinLetters(text).split('|', Qt::SkipEmptyParts))
        parts.prepend(orderWords(part));
    return parts.join('|');
}

} // namespace tessarine::texts
