/*
 * Keeps a list of functions that each set one text, and runs them all again when the form receives
 * a LanguageChange event.
 */
#include "levelcomposer/analysis/ui/FormTexts.h"

#include <QCoreApplication>

namespace tessarine::level {

FormTexts::FormTexts(QWidget& form, const char* context) : m_context(context) {
    form.installEventFilter(this);
}

void FormTexts::add(std::function<void()> setText) {
    // The new setter is called at once through the reference that emplace_back returns.
    m_setters.emplace_back(std::move(setText))();
}

void FormTexts::set(QObject* object, const char* property, const char* source) {
    // Only the pointers are copied, so the object and both strings must outlive this FormTexts.
    add([=, this] { object->setProperty(property, QCoreApplication::translate(m_context, source)); });
}

QPushButton* FormTexts::button(const char* name, const char* source, std::function<void()> action) {
    auto* button = make<QPushButton>(name, source);
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, std::move(action));
    return button;
}

QGroupBox* FormTexts::group(const char* source, std::initializer_list<Cell> cells) {
    QGroupBox* box = tessarine::group({}, cells);
    set(box, "title", source);
    return box;
}

void FormTexts::addTab(QTabWidget& tabs, QWidget* page, const char* source) {
    // The tab is added untitled first, because the setter needs its index. Tabs must therefore not
    // be moved or removed later.
    add([&tabs, source, this, index = tabs.addTab(page, {})] {
        tabs.setTabText(index, QCoreApplication::translate(m_context, source));
    });
}

bool FormTexts::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::LanguageChange) {
        for (const auto& setText : m_setters)
            setText();
    }
    // The form still has to handle the event itself.
    return false;
}

} // namespace tessarine::level
