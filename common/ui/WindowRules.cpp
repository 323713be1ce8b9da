#include "common/ui/WindowRules.h"

#include "common/ui/OpenEditor.h"
#include "common/ui/PlainTexts.h"
#include "common/ui/ScreenFit.h"
#include "common/ui/Windows.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDateTimeEdit>
#include <QDragEnterEvent>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QPointer>
#include <QProxyStyle>
#include <QSlider>
#include <QStyleOptionGroupBox>
#include <QTextEdit>
#include <QTreeView>
#include <QWindow>

namespace tessarine {

namespace {

/// Qt makes the place of some texts as wide as their ink. The text itself starts with the gap before its first letter,
/// and so would lose the end of its last one.
class WholeTexts : public QProxyStyle {
public:
    using QProxyStyle::QProxyStyle;

    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override {
        QRect place = QProxyStyle::subControlRect(control, option, part, widget);
        const auto* group = qstyleoption_cast<const QStyleOptionGroupBox*>(option);
        if (group && part == SC_GroupBoxLabel)
            place.setWidth(std::max(place.width(), group->fontMetrics.size(Qt::TextShowMnemonic, group->text).width()));
        return place;
    }

    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& content,
                           const QWidget* widget) const override {
        constexpr QSize kGaps(4, 0);
        return QProxyStyle::sizeFromContents(type, option, type == CT_ComboBox ? content + kGaps : content, widget);
    }
};

/// On Windows, what another program drags may deny to have any type until it has been asked for all that it has.
class DragTypes : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::DragEnter)
            static_cast<void>(static_cast<QDragEnterEvent*>(event)->mimeData()->formats());
        return false;
    }
};

/// The wheel scrolls past all values.
class WheelScrolls : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (event->type() != QEvent::Polish && event->type() != QEvent::Wheel)
            return false;
        if (!qobject_cast<QAbstractSpinBox*>(target) && !qobject_cast<QComboBox*>(target) &&
            !qobject_cast<QSlider*>(target))
            return false;
        // Else the next key would change what the wheel has only passed.
        if (auto* field = static_cast<QWidget*>(target); field->focusPolicy() == Qt::WheelFocus)
            field->setFocusPolicy(Qt::StrongFocus);
        if (event->type() != QEvent::Wheel)
            return false;
        event->ignore();
        return true;
    }
};

/// Ctrl+Z and Ctrl+Y belong to a field once something has been typed there, and else to its window. Qt's fields keep
/// the one in any case and, on Linux, never take the other. There they also take Ctrl+E, to go to the end of the line.
class FieldKeys : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (event->type() != QEvent::ShortcutOverride && event->type() != QEvent::KeyPress)
            return false;
        auto* press = static_cast<QKeyEvent*>(event);
        // The field would replace its text by nothing. What was copied may be for its panel, but not for the window,
        // which would paste a whole object.
        if (press->matches(QKeySequence::Paste) && fieldOf(target) && QApplication::clipboard()->text().isEmpty()) {
            event->setAccepted(event->type() == QEvent::ShortcutOverride);
            return true;
        }
        // Spreadsheets end a copied cell with a line end, for which a number or a name would refuse it.
        if (event->type() == QEvent::KeyPress && press->matches(QKeySequence::Paste)) {
            const QString copied = QApplication::clipboard()->text();
            auto* line = qobject_cast<QLineEdit*>(fieldOf(target));
            if (line && copied != withoutLineEnd(copied)) {
                line->insert(withoutLineEnd(copied));
                return true;
            }
        }
        const int key = press->key();
        const bool ours = key == Qt::Key_E || key == Qt::Key_Z || key == Qt::Key_Y;
        QObject* field = ours && press->modifiers() == Qt::ControlModifier ? fieldOf(target) : nullptr;
        if (!field)
            return false;
        if (key == Qt::Key_E || !wasTypedIn(field))
            return event->type() == QEvent::ShortcutOverride;
        if (key == Qt::Key_Z)
            return false;
        if (event->type() == QEvent::KeyPress)
            QMetaObject::invokeMethod(field, "redo");
        event->accept();
        return true;
    }

private:
    static QObject* fieldOf(QObject* target) {
        const bool holdsOne = qobject_cast<QAbstractSpinBox*>(target) || qobject_cast<QComboBox*>(target);
        QObject* field = holdsOne ? target->findChild<QLineEdit*>() : target;
        const bool takesText = qobject_cast<QLineEdit*>(field) || documentOf(field);
        return takesText && !field->property("readOnly").toBool() ? field : nullptr;
    }
    static QTextDocument* documentOf(QObject* field) {
        if (auto* text = qobject_cast<QTextEdit*>(field))
            return text->document();
        auto* plain = qobject_cast<QPlainTextEdit*>(field);
        return plain ? plain->document() : nullptr;
    }
    static bool wasTypedIn(QObject* field) {
        const auto hasHistory = [](const auto& text) { return text.isUndoAvailable() || text.isRedoAvailable(); };
        const auto* line = qobject_cast<QLineEdit*>(field);
        return line ? hasHistory(*line) : hasHistory(*documentOf(field));
    }
};

/// A double click selects a number whole: Qt takes its sign and its point for the ends of a word, and what is typed
/// then would replace only a part. So does the first click on one that has stayed open.
class WholeNumbers : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        const bool twice = event->type() == QEvent::MouseButtonDblClick;
        auto* line = twice || event->type() == QEvent::MouseButtonRelease ? qobject_cast<QLineEdit*>(target) : nullptr;
        auto* number = line ? qobject_cast<QAbstractSpinBox*>(line->parent()) : nullptr;
        // Of a date it takes one part.
        if (!number || qobject_cast<QDateTimeEdit*>(number) || (!twice && !isLeftNumber(*number)))
            return false;
        // First, as a third click counts from here.
        target->event(event);
        if (twice || !line->hasSelectedText())
            number->selectAll();
        return true;
    }
};

/// Leaves a cell open while its writer looks into another window: what he types after that goes on in the text. A list
/// in which nothing is being typed closes, and so opens with what has been added meanwhile. What is done elsewhere in
/// this program, or dropped here, comes after what was typed, so that Undo takes it back first.
class OpenCells : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (event->type() == QEvent::Drop && target->isWidgetType())
            takeOver(static_cast<QWidget*>(target)->window()->focusWidget());
        // Behind a message, Qt would give its keys to the window's first field.
        if (QAbstractItemView* view = event->type() == QEvent::Hide && !event->spontaneous() ? viewOf(target) : nullptr;
            view && view->isVisible() && view->window()->focusWidget() == target)
            view->setFocus();
        if (event->type() != QEvent::FocusOut || !viewOf(target) ||
            static_cast<QFocusEvent*>(event)->reason() != Qt::ActiveWindowFocusReason)
            return false;
        const auto* box = qobject_cast<const QComboBox*>(target);
        if (box && (!box->isEditable() || box->lineEdit()->selectedText() == box->currentText()))
            return false;
        const QPointer<QObject> editor = target;
        noteLeftOpen(*target);
        if (QApplication::activeWindow())
            takeOver(target);
        // Past the view's delegate, which would close it.
        if (editor)
            target->event(event);
        return true;
    }

private:
    static QAbstractItemView* viewOf(const QObject* editor) {
        const QObject* viewport = editor ? editor->parent() : nullptr;
        return viewport ? qobject_cast<QAbstractItemView*>(viewport->parent()) : nullptr;
    }
    static void takeOver(const QObject* editor) {
        if (QAbstractItemView* view = viewOf(editor))
            commitOpenEditor(*view, AfterCommit::KeepEditor);
    }
};

/// A menu is about the row on which it opens. A press on its arrow or eye selects nothing.
class MenuRows : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (event->type() != QEvent::ContextMenu)
            return false;
        auto* view = qobject_cast<QAbstractItemView*>(target->parent());
        const auto* menu = static_cast<QContextMenuEvent*>(event);
        if (!view || target != view->viewport() || menu->reason() == QContextMenuEvent::Keyboard)
            return false;
        QModelIndex index = view->indexAt(menu->pos());
        if (qobject_cast<QTreeView*>(view) && view->currentIndex().isValid())
            index = index.siblingAtColumn(view->currentIndex().column());
        if (index.isValid() && !view->selectionModel()->isSelected(index))
            view->setCurrentIndex(index);
        return false;
    }
};

/// Qt destroys the native half of a window as the user closes it. If the pointer comes over the window just then, Qt
/// goes on taking it for the one under the pointer, also when it has been deleted, and crashes at the next question. A
/// window that closes by itself is only hidden.
class WholeWindows : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (event->type() != QEvent::Close || !event->spontaneous() || !target->isWindowType())
            return false;
        QWidget* widget = QWidget::find(static_cast<QWindow*>(target)->winId());
        if (widget) {
            event->ignore();
            widget->close();
        }
        return widget != nullptr;
    }
};

} // namespace

void setWindowRules(QApplication& application) {
    application.installEventFilter(new DragTypes(&application));
    application.installEventFilter(new WheelScrolls(&application));
    application.installEventFilter(new FieldKeys(&application));
    application.installEventFilter(new WholeNumbers(&application));
    application.installEventFilter(new OpenCells(&application));
    application.installEventFilter(new MenuRows(&application));
    application.installEventFilter(new WholeWindows(&application));
    followActiveWindow(application);
    keepWindowsOnScreen();
    showLabelsPlainly(application);
    showTextsWhole();
}

void showTextsWhole() {
    QApplication::setStyle(new WholeTexts);
}

} // namespace tessarine
