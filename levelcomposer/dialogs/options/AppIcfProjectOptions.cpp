/*
 * Builds the tabs for the game's titles and switches, window size, loading pictures and memory
 * budget, and takes over the choices on OK. Fields bound through m_fields write into m_icf or
 * m_loading when saveOptions() calls store(); the window size is not bound but follows the current
 * entry of the settings list. checkOptions() has to run before saveOptions(), since it may append
 * a typed size and make it current. The list of sizes is saved at each add or delete, so
 * cancelling the dialog does not bring a deleted one back. Writing m_icf to its file is left to
 * the caller.
 */
#include "levelcomposer/dialogs/options/AppIcfProjectOptions.h"

#include "common/files/qt/QtFiles.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/RefusedInput.h"
#include "project/model/Messages.h"
#include "project/settings/ScreenSettings.h"

#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QRegExpValidator>
#include <QSlider>
#include <QTabWidget>

namespace tessarine::level {

namespace {

constexpr int kMostMemory = 40'000'000;
constexpr int kMemoryStep = 500'000;
constexpr int kLargestSide = 16'384;

// The range has to be set before the value: a new QSpinBox ends at 99 and would cut 1024 down to
// that. Values outside the range are pulled to its nearer end, so 0 shows as 1.
QSpinBox* sideField(const char* name, int value) {
    auto* box = named<QSpinBox>(name);
    box->setRange(1, kLargestSide);
    box->setValue(value);
    return box;
}

} // namespace

// The options are kept by reference and their members are bound to fields, so icf and prompts must
// outlive the page.
AppIcfProjectOptions::AppIcfProjectOptions(AppIcfOptions& icf, const QMap<int, QString>& imageNames, Prompts& prompts)
    : m_icf(icf), m_loading(LoadingPictures::read(icf.projectDir)), m_prompts(prompts),
      m_settings(named<QListWidget>("screenSettings")), m_width(sideField("widthEdit", icf.winWidth)),
      m_height(sideField("heightEdit", icf.winHeight)), m_orientation(new QComboBox) {
    QWidget* memory = formWidget({{tr("mb_graphics"), memoryField("mbEdit", icf.mbGrafics)},
                                  {tr("dynamic_textures"), memoryField("dynamicEdit", icf.dynamicTextures)}});
    auto* tabs = new QTabWidget;
    tabs->addTab(createGeneralTab(), tr("General"));
    tabs->addTab(createLayoutTab(), tr("Layout"));
    tabs->addTab(createLoadingTab(imageNames), tr("Loading screen"));
    tabs->addTab(columnWidget({group(tr("Memory"), {memory}), kStretch}), tr("Memory"));
    setLayout(column({tabs}));
}

QWidget* AppIcfProjectOptions::createGeneralTab() {
    QLineEdit* appTitle = m_fields.line("lineEditAppTitle", m_icf.appTitle);
    appTitle->setValidator(new QRegExpValidator(QRegExp("^([A-Za-z0-9!-&(-/;-@_-+]*)$"), this));
    explainRefusals(*appTitle, tr("Latin letters, digits and signs, without spaces"));
    appTitle->setToolTip(tr("Players' saved games lie under this title: don't change it once the game is out."));
    return columnWidget({formWidget({{tr("App Title:"), appTitle},
                                     {tr("Win Title:"), m_fields.line("lineEditWinTitle", m_icf.winTitle)},
                                     {tr("Align type"),
                                      m_fields.choice("alignType", {tr("Physical"), tr("Logical")}, m_icf.alignType)}}),
                         m_fields.check("mouseOverCheck", tr("mouseOver"), m_icf.mouseOver),
                         m_fields.check("pbsCheck", message(Message::ProgressBetweenScreens), m_icf.shNextScrProgress),
                         m_fields.check("saveCheck", tr("Save"), m_icf.defaultSave),
                         m_fields.check("cutCheck", tr("Cut"), m_icf.defaultCut),
                         m_fields.check("achievCheck", tr("Achievements"), m_icf.achievements),
                         m_fields.check("leaderboardsCheck", tr("Leaderboards"), m_icf.leaderboards),
                         m_fields.check("WhisperCheck", tr("Whispersync"), m_icf.whispersync), kStretch});
}

QWidget* AppIcfProjectOptions::createLayoutTab() {
    m_settings->addItems(loadScreenSettings());
    // Keeps each chosen entry once, in the order of the last choice: choosing A, B and A again
    // leaves B, A. This must be connected before selectCurrentSetting(), so that the first choice
    // is recorded too.
    connect(m_settings, &QListWidget::currentTextChanged, this, [this](const QString& chosen) {
        m_chosenSettings.removeAll(chosen);
        m_chosenSettings << chosen;
    });
    selectCurrentSetting();
    // There is a current item by now, as selectCurrentSetting() either finds one or appends it.
    // saveOptions() compares with this text to see whether another size was picked.
    m_shownSetting = m_settings->currentItem()->text();

    m_orientation->addItems({"Landscape", "Portrait"});
    m_orientation->setToolTip(tr("Orientation"));
    // Read from the fields and not from m_icf, because the orientation box starts at its first
    // entry whatever the game has. A portrait game would otherwise seem to have a newly typed
    // size.
    m_addedSetting = typedSetting();
    auto* add = named<QPushButton>("addSettingsButton", icon("add"), tr("Add"));
    connect(add, &QPushButton::clicked, this, &AppIcfProjectOptions::addTypedSetting);
    auto* remove = named<QPushButton>("deleteSettings", icon("remove"), tr("Delete"));
    connect(remove, &QPushButton::clicked, this, [this] {
        // The click that chose it for its deletion is no choice of the game's size, and nor is the next entry.
        const QSignalBlocker blocker(m_settings);
        delete m_settings->currentItem();
        if (!m_chosenSettings.isEmpty())
            m_chosenSettings.removeLast();
        // Goes back to the entry chosen before: after A and B, deleting B makes A current. If no
        // entry has the text looked for, value(0) is null and nothing is current; saveOptions()
        // then falls back on m_shownSetting and leaves the size alone.
        m_settings->setCurrentItem(
            m_settings->findItems(m_chosenSettings.value(m_chosenSettings.size() - 1), Qt::MatchExactly).value(0));
        saveSettingsList();
    });
    return columnWidget(
        {group(tr("Settings"), {m_settings}), rowWidget({new QLabel(tr("Width")), m_width, new QLabel(tr("Height")),
                                                         m_height, m_orientation, kStretch, add, remove})});
}

QWidget* AppIcfProjectOptions::createLoadingTab(const QMap<int, QString>& imageNames) {
    // The index ties a row of the form to its place in m_loading.ids and to its key, so the
    // numbers passed below must keep to that order. The field stores the image's id, with -1 for
    // no picture; an image "logo" with id 12 is listed as "logo (12)".
    const auto picture = [&](std::size_t index) {
        int& id = m_loading.ids[index];
        auto* choice = named<QComboBox>(LoadingPictures::kKeys[index]);
        choice->addItem(message(Message::No), -1);
        for (auto image = imageNames.cbegin(); image != imageNames.cend(); ++image)
            choice->addItem(QString("%1 (%2)").arg(*image).arg(image.key()), image.key());
        choice->setCurrentIndex(choice->findData(id));
        m_fields.bind(id, [choice] { return choice->currentData().toInt(); });
        return choice;
    };
    auto* hint =
        new QLabel(tr("A background is shown once its bar is chosen, and between screens only if \"%1\" is ticked "
                      "under General.")
                       .arg(message(Message::ProgressBetweenScreens)));
    hint->setWordWrap(true);
    return columnWidget({formWidget({{tr("Turns while loading"), picture(0)},
                                     {tr("Background at the start"), picture(1)},
                                     {tr("Bar at the start"), picture(2)},
                                     {tr("Background between screens"), picture(3)},
                                     {tr("Bar between screens"), picture(4)}}),
                         hint, kStretch});
}

ScreenSetting AppIcfProjectOptions::typedSetting() const {
    return {{m_width->value(), m_height->value()}, m_orientation->currentText()};
}

// Moving m_addedSetting along keeps checkOptions() from asking about this size again. The appended
// entry becomes the current one, and so the size that saveOptions() takes.
void AppIcfProjectOptions::addTypedSetting() {
    m_addedSetting = typedSetting();
    appendSetting(m_addedSetting.toText());
    saveSettingsList();
}

// Asks only if the fields differ from what was last added or asked about: with 1024 x 768 at
// first, typing 800 as the width brings up the question. m_addedSetting moves on before the
// answer, so a refused size is not asked about again at the next OK. Either answer lets the saving
// go on.
bool AppIcfProjectOptions::checkOptions() {
    const ScreenSetting typed = typedSetting();
    const bool isNew = typed != m_addedSetting;
    m_addedSetting = typed;
    if (isNew &&
        m_prompts.confirm(message(Message::Warning), tr("The new window size has not been added. Add and use it?")))
        addTypedSetting();
    return true;
}

// Entries are compared as parsed settings, not as text, and a line that fromText() can't read
// equals none. A size without an entry is appended here but reaches the saved list only with the
// next add or delete.
void AppIcfProjectOptions::selectCurrentSetting() {
    const ScreenSetting current{{m_icf.winWidth, m_icf.winHeight}, m_icf.dispFixRot};
    for (int i = 0; i < m_settings->count(); ++i) {
        if (ScreenSetting::fromText(m_settings->item(i)->text()) == current)
            return m_settings->setCurrentRow(i);
    }
    appendSetting(current.toText());
}

void AppIcfProjectOptions::appendSetting(const QString& text) {
    m_settings->addItem(text);
    m_settings->setCurrentRow(m_settings->count() - 1);
}

// Writes the whole list anew. After a failure the dialog still shows the changed list.
void AppIcfProjectOptions::saveSettingsList() {
    QStringList lines;
    for (int i = 0; i < m_settings->count(); ++i)
        lines << m_settings->item(i)->text();
    if (const Status saved = saveScreenSettings(lines); !saved)
        m_prompts.warn(message(Message::Error), reasonOf(saved));
}

QWidget* AppIcfProjectOptions::memoryField(const char* name, QString& value) {
    QLineEdit* line = m_fields.line(name, value);
    line->setValidator(new QRegExpValidator(QRegExp("[0-9]+"), this));
    auto* slider = new QSlider(Qt::Horizontal);
    slider->setRange(0, kMostMemory);
    slider->setSingleStep(kMemoryStep);
    slider->setPageStep(2 * kMemoryStep);
    slider->setTickInterval(2 * kMemoryStep);
    slider->setTickPosition(QSlider::TicksAbove);
    // Set before the signals are connected, so that opening the page rewrites no text: a value
    // above kMostMemory puts the slider at its end but stays in the line until one of the two is
    // moved or edited.
    slider->setValue(value.toInt());
    // The comparison ends the echo between the two: typing 700 moves the slider to 700, which
    // finds its number in the line and leaves text and cursor alone.
    connect(slider, &QSlider::valueChanged, line, [line](int amount) {
        if (line->text() != QString::number(amount))
            line->setText(QString::number(amount));
    });
    // Read as a double because toInt() gives 0 for a number too large for an int: 99999999999 has
    // to become 40000000, not 0. The slider takes the line's text and not the argument, which is
    // out of date once the line has been cut.
    connect(line, &QLineEdit::textChanged, slider, [line, slider](const QString& text) {
        if (text.toDouble() > kMostMemory)
            line->setText(QString::number(kMostMemory));
        slider->setValue(line->text().toInt());
    });
    return rowWidget({line, slider});
}

void AppIcfProjectOptions::saveOptions() {
    // What others have changed since the dialog opened stays.
    m_loading = LoadingPictures::read(m_icf.projectDir);
    // Has to follow the reading above, since it writes the chosen pictures into m_loading; the
    // other way round, the file's contents would replace them.
    m_fields.store();
    if (const Status saved = m_loading.save(m_icf.projectDir); !saved)
        m_prompts.warn(message(Message::Error), reasonOf(saved));
    // The size is touched only if the current entry differs from the one first shown and can be
    // parsed. Picking another entry and going back therefore leaves width, height and orientation
    // as they are in m_icf.
    const QString chosen = m_settings->currentItem() ? m_settings->currentItem()->text() : m_shownSetting;
    if (const auto setting = chosen != m_shownSetting ? ScreenSetting::fromText(chosen) : std::nullopt) {
        m_icf.winWidth = setting->size.width();
        m_icf.winHeight = setting->size.height();
        m_icf.dispFixRot = setting->orientation;
    }
}

} // namespace tessarine::level
