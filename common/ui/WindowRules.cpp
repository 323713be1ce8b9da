#include "common/ui/WindowRules.h"

#include "common/ui/PlainTexts.h"
#include "common/ui/ScreenFit.h"

#include <QApplication>
#include <QProxyStyle>
#include <QStyleOptionGroupBox>

namespace tessarine {

namespace {

/// Qt makes the place of a group's title as wide as its ink. The title itself starts with the gap before its first
/// letter, and so would lose the end of its last one.
class WholeTitles : public QProxyStyle {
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
};

} // namespace

void setWindowRules(QApplication& application) {
    keepWindowsOnScreen();
    showLabelsPlainly(application);
    QApplication::setStyle(new WholeTitles);
}

} // namespace tessarine
