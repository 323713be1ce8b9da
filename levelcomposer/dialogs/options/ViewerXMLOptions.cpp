/*
 * Edits the list of screen rules in m_profiles together with the progress bar switch. The form
 * under the list holds a copy of one rule, and nothing typed there reaches m_profiles until
 * applyForm() reads it. Each change to the rules is followed by showRules(), which rebuilds the
 * list and has showRule() fill the form and take a new snapshot in m_appliedTexts. Wherever typed
 * text could be lost, typedTexts() is compared with that snapshot and the user is asked. The file
 * itself is written only by saveOptions().
 */
#include "levelcomposer/dialogs/options/ViewerXMLOptions.h"

#include "common/environment/LockedSaves.h"
#include "common/environment/XmlDocuments.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "project/model/Messages.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

namespace tessarine::level {

using Mode = AxisSetting::Mode;

ViewerXMLOptions::ViewerXMLOptions(const QString& path, Prompts& prompts)
    : m_file(KnownFile::of(path)), m_prompts(prompts), m_profiles(DeviceProfiles::load(path, prompts)),
      m_rules(named<QListWidget>("ListBox_settings")), m_name(named<QLineEdit>("Edit_Rule_Name", "sample rule")),
      m_from(named<QLineEdit>("Edit_opt_screen1", "-1")), m_to(named<QLineEdit>("Edit_opt_screen2", "-1")),
      m_progressBar(named<QCheckBox>("CheckBoxProgressBar", message(Message::ProgressBetweenScreens))) {
    QWidget* sizes = rowWidget({new QLabel(tr("Apply when aspect ratio between:")), new QLabel(tr("From")), m_from,
                                new QLabel(tr("To")), m_to});
    QWidget* scale =
        formWidget({{"X", createSetting(ViewerRule::ScaleX, {tr("Auto Scale X"), tr("Scale X"), tr("none")})},
                    {"Y", createSetting(ViewerRule::ScaleY, {tr("Auto Scale Y"), tr("Scale Y"), tr("none")})}});
    QWidget* position =
        formWidget({{"X", createSetting(ViewerRule::PositionX, {tr("Auto Position X"), tr("Position X")})},
                    {"Y", createSetting(ViewerRule::PositionY, {tr("Auto Position Y"), tr("Position Y")})}});
    // Scale Y starts with a typed value, unlike the other three. The change of index also runs the
    // handler from createSetting(), which enables the value field.
    m_settings[ViewerRule::ScaleY].mode->setCurrentIndex(static_cast<int>(Mode::Fixed));
    setLayout(column({m_rules, createButtons(), formWidget({{tr("Name of rule:"), m_name}}),
                      group(tr("Screen sizes"), {sizes}),
                      rowWidget({group(tr("Scale settings"), {scale}), group(tr("Position settings"), {position})}),
                      m_progressBar}));

    // Every button handler reaches into m_profiles without a test, so a page without profiles has
    // to stay disabled and must not get as far as showRules().
    setEnabled(m_profiles.has_value());
    if (!m_profiles)
        return;
    m_progressBar->setChecked(m_profiles->progressBar());
    m_progressBar->setEnabled(m_profiles->hasStartSettings());
    connect(m_rules, &QListWidget::currentRowChanged, this, &ViewerXMLOptions::turnTo);
    // Selects no rule, and makes the form's initial texts the snapshot, so that an untouched form
    // raises no question.
    showRules(-1);
}

QWidget* ViewerXMLOptions::createSetting(ViewerRule::Setting setting, const QStringList& modes) {
    auto* mode = new QComboBox;
    auto* value = new QLineEdit("1");
    // The items stand in the order of the modes.
    connect(mode, qOverload<int>(&QComboBox::currentIndexChanged), value,
            [value](int index) { value->setEnabled(static_cast<Mode>(index) == Mode::Fixed); });
    mode->addItems(modes);
    // The position in m_settings is that of the setting in ViewerRule::settings; fillForm() and
    // ruleFromForm() walk both by the same index.
    m_settings[setting] = {mode, value};
    return rowWidget({mode, value});
}

QPushButton* ViewerXMLOptions::createButton(const char* name, const QString& iconName, const QString& text,
                                            std::function<void()> action) {
    auto* button = named<QPushButton>(name, icon(iconName), text);
    connect(button, &QPushButton::clicked, this, std::move(action));
    return button;
}

QWidget* ViewerXMLOptions::createButtons() {
    QPushButton* add = createButton("Button_add_item", "add", tr("Add rule"), [this] { applyForm(-1); });
    m_change =
        createButton("Button_change_item", "edit", tr("Change rule"), [this] { applyForm(m_rules->currentRow()); });
    // The form keeps the deleted rule's values, since showRule() fills nothing for -1. They can be
    // added again as a new rule.
    m_delete = createButton("Button_Delete_Option", "delete", tr("Delete rule"), [this] {
        m_profiles->removeRule(m_rules->currentRow());
        showRules(-1);
    });
    m_up = createButton("button_up", "up", tr("Up"), [this] { moveRule(-1); });
    m_down = createButton("button_down", "down", tr("Down"), [this] { moveRule(1); });
    return rowWidget({add, m_change, m_delete, kStretch, m_up, m_down});
}

// Signals are blocked because clear() and setCurrentRow() would otherwise call turnTo() in the
// middle of the rebuild. So showRule() is called by hand, and only after the list is full, as it
// takes the Down button's state from the row count.
void ViewerXMLOptions::showRules(int currentRow) {
    const QSignalBlocker quiet(m_rules);
    m_rules->clear();
    for (int i = 0; i < m_profiles->ruleCount(); ++i)
        m_rules->addItem(m_profiles->describeRule(i));
    m_rules->setCurrentRow(currentRow);
    showRule(currentRow);
}

void ViewerXMLOptions::turnTo(int index) {
    if (typedTexts() == m_appliedTexts)
        return showRule(index);
    // A question has to wait for the end of the click that led here.
    QMetaObject::invokeMethod(this, &ViewerXMLOptions::leaveRule, Qt::QueuedConnection);
}

// Both rows are read before checkOptions(), since applying the form runs showRules(), which
// changes m_shownRule and the selection. Going from row 0 to row 2 with "yes" applies to 0,
// selects 0 again, and only then moves on to 2. After wrong values the selection returns to 0 and
// the typed text stays.
void ViewerXMLOptions::leaveRule() {
    const int former = m_shownRule;
    const int next = m_rules->currentRow();
    // Also ends a second queued call, when the selection changed twice before the first one ran.
    if (next == former)
        return;
    const bool leaves = checkOptions();
    const QSignalBlocker quiet(m_rules);
    m_rules->setCurrentRow(leaves ? next : former);
    if (leaves)
        showRule(next);
}

// With -1 the form is left as it is and the four buttons that need a rule are disabled. With three
// rules, Down is off at index 2, because 2 + 1 is not below 3. The snapshot has to be taken after
// the form is filled.
void ViewerXMLOptions::showRule(int index) {
    m_shownRule = index;
    m_change->setEnabled(index >= 0);
    m_delete->setEnabled(index >= 0);
    m_up->setEnabled(index > 0);
    m_down->setEnabled(index >= 0 && index + 1 < m_rules->count());
    if (index >= 0)
        fillForm(m_profiles->rule(index));
    m_appliedTexts = typedTexts();
}

void ViewerXMLOptions::fillForm(const ViewerRule& rule) {
    m_name->setText(rule.name);
    m_from->setText(rule.aspectFrom);
    m_to->setText(rule.aspectTo);
    for (std::size_t i = 0; i < m_settings.size(); ++i) {
        m_settings[i].mode->setCurrentIndex(static_cast<int>(rule.settings[i].mode));
        m_settings[i].value->setText(rule.settings[i].value);
    }
}

// Leaves out the progress bar, which belongs to no rule and is read at saving.
QStringList ViewerXMLOptions::typedTexts() const {
    QStringList texts{m_name->text(), m_from->text(), m_to->text()};
    for (const SettingControls& setting : m_settings)
        texts << setting.mode->currentText() << setting.value->text();
    return texts;
}

std::optional<ViewerRule> ViewerXMLOptions::ruleFromForm(int index) const {
    // The decimal key of the number pad types a comma in many languages.
    const auto number = [](const QLineEdit* line) { return line->text().trimmed().replace(',', '.'); };
    ViewerRule rule{m_name->text(), number(m_from), number(m_to)};
    // Text that is no number converts to 0 and so fails like the initial "-1" does, while "1,5"
    // has become "1.5" and passes.
    const bool hasRange = rule.aspectFrom.toDouble() > 0 && rule.aspectTo.toDouble() > 0;
    // A rule of the file may do without.
    if (!hasRange && (index < 0 || !rule.hasRangeOf(m_profiles->rule(index)))) {
        m_prompts.warn(tr("Wrong parameters!"), tr("Aspect ratio must be greater than 0!"));
        return std::nullopt;
    }
    for (std::size_t i = 0; i < m_settings.size(); ++i) {
        rule.settings[i].mode = static_cast<Mode>(m_settings[i].mode->currentIndex());
        // Only a fixed setting takes its value from the form; for the other modes the text in the
        // disabled field is dropped.
        if (rule.settings[i].mode == Mode::Fixed)
            rule.settings[i].value = number(m_settings[i].value);
    }
    return rule;
}

bool ViewerXMLOptions::applyForm(int index) {
    const std::optional<ViewerRule> rule = ruleFromForm(index);
    if (!rule)
        return false;
    if (index < 0)
        m_profiles->addRule(*rule);
    else
        m_profiles->replaceRule(index, *rule);
    // The list has not been rebuilt yet, so its count is the index of the added rule: with three
    // rules shown, the new one is row 3.
    showRules(index < 0 ? m_rules->count() : index);
    return true;
}

// The tests run from left to right, so the question comes only for pending text and applyForm()
// only after a yes. Declining counts as success. Without a selected rule, m_shownRule is -1 and
// the text becomes a new rule.
bool ViewerXMLOptions::checkOptions() {
    return !m_profiles || typedTexts() == m_appliedTexts ||
           !m_prompts.confirm(message(Message::Warning),
                              tr("What you typed for a rule has not been applied. Apply it?")) ||
           applyForm(m_shownRule);
}

// Asks first, because showRules() fills the form from the stored rule and would overwrite pending
// text. The button states keep index + steps inside the list.
void ViewerXMLOptions::moveRule(int steps) {
    if (!checkOptions())
        return;
    const int index = m_rules->currentRow();
    m_profiles->swapRules(index, index + steps);
    showRules(index + steps);
}

void ViewerXMLOptions::saveOptions() {
    if (!m_profiles)
        return;
    // Comes before the isModified() test, so that a changed check box alone can lead to saving.
    m_profiles->setProgressBar(m_progressBar->isChecked());
    if (!m_profiles->isModified())
        return;
    const QString question =
        tr("Another program has changed the device rules.\nReplace that version by yours? Otherwise your changes are "
           "dropped.");
    std::unique_ptr<SaveLock> lock =
        lockForSaving({&m_file, 1}, [&] { return m_prompts.confirm(message(Message::Warning), question, Answer::No); });
    // Without a lock nothing is written and no warning follows.
    const bool failed = lock && !m_profiles->save(m_file.path);
    // Released before the warning, so that the file is not locked for as long as the message stays
    // open.
    lock.reset();
    if (failed)
        warnFileNotOpen(m_file.path, m_prompts);
}

} // namespace tessarine::level
