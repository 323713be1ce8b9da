/*
 * Keeps Qt from guessing whether a text is markup: a filter on the whole application makes labels
 * plain before their layout, and tool tips are escaped where needed. The other helpers trim copied
 * text and choose a cell's direction.
 */
#include "common/ui/PlainTexts.h"

#include <QApplication>
#include <QEvent>
#include <QLabel>
#include <QStyleOption>
#include <QTextDocument>

namespace tessarine {

namespace {

class PlainLabels : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* watched, QEvent* event) override {
        // Sent before anything is laid out. Tool tips are labels too, and choose for themselves.
        if (event->type() == QEvent::Polish) {
            auto* label = qobject_cast<QLabel*>(watched);
            if (label && label->textFormat() == Qt::AutoText && label->windowType() != Qt::ToolTip)
                label->setTextFormat(Qt::PlainText);
        }
        // The label must still get the event to polish itself.
        return false;
    }
};

} // namespace

void showLabelsPlainly(QApplication& application) {
    application.installEventFilter(new PlainLabels(&application));
}

QString plainToolTip(const QString& text) {
    return Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text;
}

QString wrappedToolTip(const QString& text) {
    // An empty text stays empty, as the tags around it would make a blank tip.
    return text.isEmpty() ? text : Qt::convertFromPlainText(text, Qt::WhiteSpaceNormal);
}

QString withoutLineEnd(QString text) {
    // Removes line ends of either kind, however many: "a\r\n" becomes "a".
    while (text.endsWith('\n') || text.endsWith('\r'))
        text.chop(1);
    return text;
}

void setOwnDirection(QStyleOptionViewItem& cell) {
    cell.direction = cell.text.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight;
}

} // namespace tessarine
