#pragma once

#include "common/ui/Controls.h"

#include <QGroupBox>
#include <QPushButton>
#include <QTabWidget>

#include <functional>
#include <vector>

namespace tessarine::level {

/// Sets the texts of a form that stays for the whole run, and sets them again when the language changes.
class FormTexts : public QObject {
public:
    /// The texts are translated in `context`.
    FormTexts(QWidget& form, const char* context);

    /// Runs `setText` now and after each change of language.
    void add(std::function<void()> setText);
    void set(QObject* object, const char* property, const char* source);

    /// A named label, button or box with that text.
    template <typename Widget>
    Widget* make(const char* name, const char* source) {
        auto* widget = new Widget;
        widget->setObjectName(name);
        set(widget, "text", source);
        return widget;
    }
    /// A button that Return does not press, which is left to the fields.
    QPushButton* button(const char* name, const char* source, std::function<void()> action);
    QGroupBox* group(const char* source, std::initializer_list<Cell> cells);
    void addTab(QTabWidget& tabs, QWidget* page, const char* source);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    const char* m_context;
    std::vector<std::function<void()>> m_setters;
};

} // namespace tessarine::level
