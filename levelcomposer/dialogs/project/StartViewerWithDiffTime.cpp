/*
 * Lets the user pick a start time and a window size, and turns the picks into texts for the
 * Viewer. Each toggle runs `updateControls`, which leaves enabled just the fields that the ticked
 * choices use. `options` reads the same buttons again, so a disabled field keeps its value but
 * does not reach the result.
 */
#include "levelcomposer/dialogs/project/StartViewerWithDiffTime.h"

#include "common/files/qt/Stamps.h"
#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QGroupBox>
#include <QLabel>
#include <QRadioButton>
#include <QRegularExpression>
#include <QSpinBox>

namespace tessarine::level {

namespace {

constexpr char kTimeFormat[] = "dd.MM.yyyy hh:mm:ss";
constexpr int kLargestSide = 9'999'999;
constexpr int kLeastWidth = 431;
constexpr QSize kCustomSize(800, 600);

QSpinBox* sideBox(const char* name, int value) {
    auto* box = named<QSpinBox>(name);
    // The range comes first, since a new spin box ends at 99 and would cut 800 down to that.
    box->setRange(0, kLargestSide);
    box->setValue(value);
    return box;
}

} // namespace

StartViewerWithDiffTime::StartViewerWithDiffTime(const QStringList& sizes, QWidget* parent)
    : QDialog(parent), m_defaultTime(named<QCheckBox>("defaultTimeCB", tr("Default Time"))),
      m_time(named<QDateTimeEdit>("dateTimeEdit", QDateTime::currentDateTime())),
      m_select(named<QRadioButton>("selectRB", tr("Select params"))), m_sizes(named<QComboBox>("selectPramsCB")),
      m_custom(named<QRadioButton>("customRB", tr("Custom params"))), m_width(sideBox("widthSB", kCustomSize.width())),
      m_height(sideBox("heightSB", kCustomSize.height())) {
    auto* usual = named<QRadioButton>("defaultParamsCB", tr("Default params"));
    usual->setChecked(true);
    m_defaultTime->setChecked(true);
    m_time->setDisplayFormat(kTimeFormat);
    m_time->setCalendarPopup(true);
    m_sizes->addItems(sizes);

    QWidget* sides = rowWidget({new QLabel(tr("Width: ")), m_width, new QLabel(tr("Height:")), m_height, kStretch});
    fillDialog(*this, tr("Dialog"),
               {group(tr("Choose Time to start Viewer with:"), {m_defaultTime, m_time}),
                group(tr("Layout:"), {usual, m_select, m_sizes, m_custom, sides})});
    // The buttons are found as children of the dialog, so this has to follow `fillDialog`. The
    // ticks set above came before the connections, hence the call by hand below.
    for (const QAbstractButton* button : findChildren<QAbstractButton*>())
        connect(button, &QAbstractButton::toggled, this, &StartViewerWithDiffTime::updateControls);
    updateControls();
    setLeastWidth(*this, kLeastWidth);
}

void StartViewerWithDiffTime::updateControls() {
    m_time->setEnabled(!m_defaultTime->isChecked());
    m_sizes->setEnabled(m_select->isChecked() && m_sizes->count() > 0);
    m_width->setEnabled(m_custom->isChecked());
    m_height->setEnabled(m_custom->isChecked());
}

// A default choice becomes an empty text. The custom size wins first, then the listed one;
// otherwise only the time is filled in.
ViewerStartOptions StartViewerWithDiffTime::options() const {
    const QString time = m_defaultTime->isChecked() ? QString() : stampOf(m_time->dateTime(), kTimeFormat);
    if (m_custom->isChecked())
        return {time, QString::number(m_width->value()), QString::number(m_height->value())};
    if (!m_select->isChecked())
        return {time};
    // "1280x720 wide" gives "1280" and "720". An entry such as "1280x720p", or an empty list, does
    // not match, and both sides stay empty.
    const QRegularExpressionMatch size = QRegularExpression(R"(^(\d+)x(\d+)( |$))").match(m_sizes->currentText());
    return {time, size.captured(1), size.captured(2)};
}

} // namespace tessarine::level
