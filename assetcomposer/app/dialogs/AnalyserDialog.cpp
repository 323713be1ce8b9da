/*
 * Builds a window whose check boxes pick the sections of a resource report and whose list shows
 * that report line by line. Recalc turns the boxes into options, runs the analysis on the
 * session's current project and replaces the text in m_lines; Save and a double click then work
 * from that same model, not from a new analysis. The project can go away while the window is open,
 * so the slots that need it ask the session again at the time of use.
 */
#include "assetcomposer/app/dialogs/AnalyserDialog.h"

#include "assetcomposer/base/commands/AnalyserReport.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/views/OwnSettings.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/Controls.h"
#include "common/ui/Windows.h"

#include <QListView>

namespace tessarine::assets {

namespace {

constexpr char kPlaceKeys[] = "analyser_";
constexpr QSize kFirstSize(926, 576);

} // namespace

AnalyserDialog::AnalyserDialog(ProjectSession& session, QProjectTreeView& tree, FileChooser& files, QWidget* parent)
    : QDialog(parent), m_session(session), m_tree(tree), m_files(files),
      m_store(kOrganisationName, programName(Program::AssetComposer)),
      m_objectTypes(checked<QCheckBox>("checkBoxObjectTypes", tr("Objects types info"))),
      m_objects(checked<QCheckBox>("checkBoxObjects", tr("Objects info"))),
      m_latin(checked<QCheckBox>("checkBoxLatynSymbols", tr("Latyn symbols info"))),
      m_dynamic(checked<QCheckBox>("checkBoxDynCont", tr("dynamic container"))),
      m_containerSize(checked<QCheckBox>("checkBoxContainerSizeCheck", tr("Container size check"))) {
    setWindowTitle(tr("Resources Analyser"));
    auto* all = checked<QCheckBox>("checkBoxAll", tr("All"));
    auto* recalcButton = named<QPushButton>("OKButton", tr("Recalc"));
    auto* saveButton = named<QPushButton>("SaveButton", tr("Save"));
    auto* list = named<QListView>("analyserInfoListView");
    QFont typewriter("Courier New");
    typewriter.setStyleHint(QFont::Monospace);
    list->setFont(typewriter);
    list->setEditTriggers(QAbstractItemView::NoEditTriggers);
    list->setModel(&m_lines);
    QLayout* choices = column({wrappingRow({all, m_objectTypes, m_objects, m_latin, m_dynamic, m_containerSize}),
                               row({kStretch, recalcButton, saveButton})});
    QBoxLayout* layout = column({tabs({{tr("Analyser"), choices}}), list});
    // Item 1 is the list, so it takes the extra height when the window grows.
    layout->setStretch(1, 1);
    setLayout(layout);
    resize(kFirstSize);

    linkToAll(*all);
    // Connected before the buttons' own slots, so the window's place is stored first, as Qt runs
    // slots in the order of connection.
    for (QPushButton* button : {recalcButton, saveButton})
        connect(button, &QPushButton::clicked, this, [this] { storePlace(*this, m_store, kPlaceKeys); });
    connect(recalcButton, &QPushButton::clicked, this, &AnalyserDialog::recalc);
    connect(saveButton, &QPushButton::clicked, this, &AnalyserDialog::save);
    connect(list, &QListView::doubleClicked, this, &AnalyserDialog::goToLine);
}

void AnalyserDialog::showForProject() {
    if (!m_session.project())
        return;
    // std::exchange stores the new folder and hands back the old one, so the branch runs for the
    // first project shown and after each change of folder. Showing the same project again keeps
    // both the report and the place.
    if (std::exchange(m_projectFolder, m_session.project()->folder()) != m_session.project()->folder()) {
        m_lines.setStringList({});
        restorePlace(*this, m_store, kPlaceKeys);
    }
    show();
    activateWindow();
}

void AnalyserDialog::linkToAll(QCheckBox& all) {
    const std::array sections{m_objects, m_latin, m_dynamic, m_containerSize};
    for (QCheckBox* section : sections) {
        connect(&all, &QCheckBox::clicked, section, &QCheckBox::setChecked);
        // Listens to clicked, which setChecked does not emit, so the two directions cannot set
        // each other off. The array is captured by value because the local one is gone once this
        // method returns.
        connect(section, &QCheckBox::clicked, &all,
                [&all, sections] { all.setChecked(std::ranges::all_of(sections, &QCheckBox::isChecked)); });
    }
}

void AnalyserDialog::recalc() {
    // The values are matched by position, and their order is not that of the boxes on screen.
    const AnalyserOptions options{m_latin->isChecked(), m_objects->isChecked(), m_dynamic->isChecked(),
                                  m_containerSize->isChecked(), m_objectTypes->isChecked()};
    m_lines.setStringList(m_session.project() ? runAnalysis(*m_session.project(), options) : QStringList());
}

void AnalyserDialog::save() {
    const QString path = m_files.saveFile(tr("Save"), programFolder(), "Log file .txt (*.txt)");
    if (path.isEmpty())
        return;
    QByteArray text;
    for (const QString& line : m_lines.stringList())
        text += line.toUtf8() + '\n';
    if (!writeFile(path, text))
        m_session.context().prompts.warn("Error", QString("%1\n%2").arg("Invalid file opened", path));
}

void AnalyserDialog::goToLine(const QModelIndex& line) {
    // The resource is worked out from the line's text alone.
    if (m_session.project())
        m_tree.goToItem(resourceOfLine(*m_session.project(), line.data().toString()));
}

} // namespace tessarine::assets
