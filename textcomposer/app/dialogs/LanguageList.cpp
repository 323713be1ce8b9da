/*
 * Fills a list widget with one checkable row per language and translates between rows and language
 * codes. The row number is the language's index, and the other methods rely on that, so rows must
 * not be sorted, removed or inserted.
 */
#include "textcomposer/app/dialogs/LanguageList.h"

#include "common/ui/Icons.h"
#include "textcomposer/base/Vocabulary.h"

#include <QScrollBar>

namespace tessarine::texts {

LanguageList::LanguageList(QWidget* parent) : QListWidget(parent) {
    setSelectionMode(NoSelection);
    for (int language = 0; language < kLanguageCount; ++language) {
        addItem(QString("%1 - %2").arg(languageCodes()[language], languageName(language)));
        item(language)->setCheckState(Qt::Unchecked);
    }
    setCurrentRow(0);
}

QStringList LanguageList::checkedCodes() const {
    QStringList codes;
    for (int language = 0; language < kLanguageCount; ++language) {
        if (item(language)->checkState() == Qt::Checked)
            codes << languageCodes()[language];
    }
    // The codes come in index order, whatever order the boxes were ticked in.
    return codes;
}

// Only adds ticks; boxes that are already ticked stay so.
void LanguageList::check(const QStringList& codes) {
    for (const int language : languagesOf(codes))
        item(language)->setCheckState(Qt::Checked);
}

void LanguageList::markEnabled(const QStringList& codes) {
    for (int language = 0; language < kLanguageCount; ++language)
        item(language)->setIcon(icon(codes.contains(languageCodes()[language]) ? "language-on" : "language-off"));
}

QSize LanguageList::minimumSizeHint() const {
    // With names 180 wide, a scroll bar of 17 and a frame of 1, this gives 180 + 17 + 2 = 199. The
    // zero height leaves the height to the base class.
    const int names = sizeHintForColumn(0) + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    return QListWidget::minimumSizeHint().expandedTo({names, 0});
}

} // namespace tessarine::texts
