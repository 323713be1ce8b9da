/*
 * Runs analyses of the project and shows their lines under a row of tabs, one with check boxes and
 * one for each kind of id. Analyses pass through perform, which returns empty results when there
 * is nothing to show, and most results reach the view through showResults. m_results holds the
 * lines that a comparison uses; opening a log replaces them and puts the earlier ones aside in
 * m_savedResults until the user asks for them again. Position, size and check boxes are kept in
 * the settings.
 */
#include "levelcomposer/analysis/ui/analyser/AnalyserDialog.h"

#include "common/environment/Programs.h"
#include "common/ui/Controls.h"
#include "common/ui/DialogProgress.h"
#include "common/ui/Icons.h"
#include "common/ui/Windows.h"
#include "project/model/Messages.h"

#include <QRegularExpression>

namespace tessarine::level {
namespace {

// The key under which both the position and the size are stored.
const QString kGeometryName = QStringLiteral("AnalyserDialog");
constexpr QSize kInitialSize(926, 576);

} // namespace

AnalyserDialog::AnalyserDialog(Project& project, FileChooser& files, QWidget* parent)
    : QDialog(parent), m_project(project), m_files(files), m_tabs(named<QTabWidget>("tabWidget")),
      m_checks(new AnalysisChecksPage), m_lines(new AnalyserLines),
      m_logFileFilter(tr("Analyser Log Files (*.%1)").arg("txt")) {
    m_texts.set(this, "windowTitle", QT_TR_NOOP("Resources Analyser"));
    m_texts.addTab(*m_tabs, m_checks, QT_TR_NOOP("Analyser"));
    addLookupPage(UsageKind::Resource, QT_TR_NOOP("Res ID info"));
    addLookupPage(UsageKind::Text, QT_TR_NOOP("Text ID info"));
    addLookupPage(UsageKind::Object, QT_TR_NOOP("Object ID info"));
    QBoxLayout* rows = column({m_tabs, createButtons()});
    rows->addWidget(m_lines, 1);
    setLayout(rows);
    resize(kInitialSize);
    m_checks->setChecks(
        AnalysisChecks::readAnalyserOptions(*openSettings(Program::LevelComposer, options().buildSuffix())));

    // Unlike analyse and findUsages, this shows the results even when they are empty, and so
    // clears the old lines without asking.
    connect(m_checks, &AnalysisChecksPage::recalcClicked, this, [this] {
        storeGeometry();
        storeChecks();
        showResults(recalculate());
    });
    connect(m_checks, &AnalysisChecksPage::saveClicked, this, &AnalyserDialog::saveLog);
    connect(m_lines, &AnalyserLines::lineDoubleClicked, this, &AnalyserDialog::followLine);
}

// The page is also entered in m_lookups, where findUsages finds it by its kind. Each kind that can
// be passed there needs a page.
void AnalyserDialog::addLookupPage(UsageKind kind, const char* title) {
    auto* page = m_lookups[kind] = new IdLookupPage(kind);
    m_texts.addTab(*m_tabs, page, title);
    connect(page, &IdLookupPage::findClicked, this, [this, page] { showResults(lookUp(*page)); });
    connect(page, &IdLookupPage::findInvalidClicked, this, [this, kind] {
        showResults(perform([kind](ProjectAnalysis& analysis) { return analysis.findInvalidIds(kind); }));
    });
}

QWidget* AnalyserDialog::createButtons() {
    auto* header = named<QToolButton>("headerButton");
    header->setCheckable(true);
    header->setIcon(icon("add"));
    m_texts.set(header, "toolTip", QT_TR_NOOP("Show or hide the summary"));
    connect(header, &QToolButton::toggled, this, [this, header](bool shown) {
        header->setIcon(icon(shown ? "remove" : "add"));
        m_lines->setHeaderVisible(shown);
    });

    QPushButton* open = m_texts.button("openPushButton", QT_TR_NOOP("Open"), [this] { openLog(); });
    m_currentButton = m_texts.button("currentPushButton", QT_TR_NOOP("Current"), [this] { showCurrent(); });
    m_currentButton->setEnabled(false);
    QWidget* logButtons =
        rowWidget({open, m_currentButton,
                   m_texts.button("comparePushButton", QT_TR_NOOP("Compare"), [this] { compareWithLog(); })});
    // The log buttons belong to the check box page, which must stay the first tab for this test to
    // hold.
    connect(m_tabs, &QTabWidget::currentChanged, logButtons,
            [logButtons](int tab) { logButtons->setVisible(tab == 0); });
    return rowWidget({header, kStretch, logButtons});
}

void AnalyserDialog::updateForProject() {
    const QString folder = m_project.storage().getProjectDir();
    // The exchange stores the new folder and yields the old one for the test. A second call with
    // the same folder therefore leaves the results alone.
    if (std::exchange(m_projectFolder, folder) != folder)
        showResults({});
}

void AnalyserDialog::showDialog() {
    // A dialog that is already open stays where the user has moved it.
    if (!isVisible())
        applyStoredGeometry();
    bringToFront(*this);
}

// Since exec makes the dialog modal, perform refuses to analyse until it is closed. The changed
// file filter is the one that saveLog offers.
void AnalyserDialog::execReport(const QString& title, const QStringList& lines) {
    setWindowTitle(title);
    m_logFileFilter = tr("Text Files (*.%1)").arg("txt");
    showResults({lines, {}});
    applyStoredGeometry();
    exec();
}

void AnalyserDialog::storeGeometry() {
    options().setDialogPos(kGeometryName, pos());
    options().setDialogSize(kGeometryName, size());
    options().writeEditorOptions();
}

void AnalyserDialog::applyStoredGeometry() {
    if (options().hasDialogSize(kGeometryName))
        resize(options().dialogSize(kGeometryName));
    if (options().hasDialogPos(kGeometryName))
        moveToRemembered(*this, options().dialogPos(kGeometryName));
}

void AnalyserDialog::storeChecks() const {
    m_checks->checks().writeAnalyserOptions(*openSettings(Program::LevelComposer, options().buildSuffix()));
}

// Works with two sets of checks. The boxes are changed to show the chosen check and keep their
// other options, while the run gets a fresh set with just that check, all objects and the first
// state. The boxes change even if the run then finds nothing.
void AnalyserDialog::analyse(bool AnalysisChecks::*check) {
    if (!mayClearResults())
        return;
    AnalysisChecks boxes = m_checks->checks();
    boxes.machines = boxes.objects = boxes.shared = boxes.screens = false;
    boxes.*check = true;
    m_checks->setChecks(boxes);

    AnalysisChecks checks{.allObjects = true, .firstState = true};
    checks.*check = true;
    if (const Results results = perform([&](ProjectAnalysis& analysis) { return analysis.run(checks); });
        !results.lines.isEmpty())
        showResults(results);
}

// An empty list returns before the user is asked anything. The page is switched and given the ids
// before the lookup, because lookUp reads them back from the page.
void AnalyserDialog::findUsages(UsageKind kind, const QList<int>& ids) {
    if (ids.isEmpty() || !mayClearResults())
        return;
    IdLookupPage* page = m_lookups.at(kind);
    m_tabs->setCurrentWidget(page);
    page->setIds(ids);
    if (const Results results = lookUp(*page); !results.lines.isEmpty())
        showResults(results);
}

AnalyserDialog::Results AnalyserDialog::perform(const Run& run) {
    // An export that shows a report here is in the middle of its own work on the project.
    if (isModal())
        return {};
    // Emitted before the analysis is created, so that directly connected slots have finished their
    // work by then.
    emit m_project.pendingEditsNeeded();
    // While this dialog is hidden, the progress belongs to its parent instead.
    DialogProgress progress(isVisible() ? this : parentWidget());
    ProjectAnalysis analysis(m_project, progress);
    if (!run(analysis))
        return {};
    return {splitAtLineFeeds(analysis.infoLines()), analysis.headerLines()};
}

AnalyserDialog::Results AnalyserDialog::lookUp(const IdLookupPage& page) {
    return perform([&](ProjectAnalysis& analysis) {
        return analysis.reportUsage(page.kind(), page.idText(), page.sharedScenes());
    });
}

AnalyserDialog::Results AnalyserDialog::recalculate() {
    const AnalysisChecks checks = m_checks->checks();
    Results results = perform([&](ProjectAnalysis& analysis) { return analysis.run(checks); });
    // A run without lines leaves the old flags, so m_flags keeps describing the last run of the
    // check boxes that gave a result.
    if (!results.lines.isEmpty())
        m_flags = checks.flagsText();
    return results;
}

bool AnalyserDialog::confirm(const QString& text, const QString& question) const {
    return m_project.prompts().ask({.text = text,
                                    .answers = Answer::Ok | Answer::Cancel,
                                    .preferred = Answer::Cancel,
                                    .informativeText = question}) == Answer::Ok;
}

// Asks only when lines are shown; an empty view may be replaced at once.
bool AnalyserDialog::mayClearResults() const {
    return m_lines->shownLines().isEmpty() ||
           confirm(tr("All previous  analysed info will be cleared."), tr("Do you want to continue?"));
}

// The results put aside are dropped when there were none before or none come now. When lines
// replace other lines, they stay, and so does the state of the button.
void AnalyserDialog::showResults(const Results& results) {
    if (m_results.isEmpty() || results.lines.isEmpty()) {
        m_savedResults.clear();
        m_currentButton->setEnabled(false);
    }
    m_results = results.lines;
    m_lines->showLines(results.lines, results.header);
}

void AnalyserDialog::followLine(const QString& line) {
    if (m_tabs->currentWidget() == m_checks)
        return;
    // The text after the first "objid = " is the id, so a line ending in "objid = 42" gives "42".
    // Lines without the mark give an empty string.
    if (const QString objectId = line.section("objid = ", 1, 1); !objectId.isEmpty())
        emit objectChosen(objectId);
    // "Text with id=12" gives UsageKind::Text and 12. The noun "Objects" falls through to
    // UsageKind::Object.
    const QRegularExpressionMatch heading = QRegularExpression("(Resource|Text|Objects) with id=(\\S+)").match(line);
    if (heading.hasMatch()) {
        const QString noun = heading.captured(1);
        emit idChosen(noun == "Resource" ? UsageKind::Resource
                      : noun == "Text"   ? UsageKind::Text
                                         : UsageKind::Object,
                      heading.captured(2).toInt());
    }
}

void AnalyserDialog::saveLog() {
    storeGeometry();
    const QString path = m_files.saveFile(message(Message::SaveAnalyserLog), programFolder(), m_logFileFilter);
    // A cancelled file dialog gives an empty path and ends quietly. Only a failed write is
    // reported.
    if (!path.isEmpty() && !AnalyserLog{m_flags, m_lines->shownLines()}.write(path))
        showError(m_project.prompts(), message(Message::FileNotOpen) + '\n' + path);
}

std::optional<AnalyserLog> AnalyserDialog::chooseLog() {
    const QString path = m_files.openFile(tr("Open Log File"), {}, tr("Log files (*.txt)"));
    return path.isEmpty() ? std::nullopt : AnalyserLog::read(path);
}

void AnalyserDialog::openLog() {
    const std::optional<AnalyserLog> log = chooseLog();
    if (!log)
        return;
    // Only the first log puts the results aside. If a second is opened after it, m_results holds
    // the lines of the first log, which must not replace the analysis.
    if (m_savedResults.isEmpty())
        m_savedResults = m_results;
    m_results = log->lines;
    m_currentButton->setEnabled(true);
    m_lines->showLines(m_results, {});
}

void AnalyserDialog::showCurrent() {
    m_currentButton->setEnabled(false);
    // The exchange empties m_savedResults, so the next log that is opened can put results aside
    // again. The header was not kept and stays empty.
    showResults({std::exchange(m_savedResults, {}), {}});
}

// Compares m_results with a log. If the flags differ and the user accepts those of the log, the
// analysis is run again first, but not while results are put aside, since m_results then came from
// an opened log. Without a log, or with an empty one, the results are simply shown.
void AnalyserDialog::compareWithLog() {
    if (m_results.isEmpty())
        return;
    const std::optional<AnalyserLog> log = chooseLog();
    const bool changed = log && applyLogFlags(log->flags);
    storeChecks();
    const Results results = changed && m_savedResults.isEmpty() ? recalculate() : Results{m_results, {}};
    if (!log || log->lines.isEmpty()) {
        showResults(results);
        return;
    }
    // The next comparison finds the flags equal, and must then meet the lines that they gave.
    if (!results.lines.isEmpty())
        m_results = results.lines;
    m_lines->showComparison(alignWithLog(results.lines, log->lines), results.header);
}

// The question is asked only when the flags differ. Equal flags and a refusal both give false, and
// the caller then does not recalculate.
bool AnalyserDialog::applyLogFlags(const QString& logFlags) {
    if (m_checks->checks().flagsText() == logFlags ||
        !confirm(tr("Current recalc flags and flags in Log file are different."),
                 tr("Do you want to set current flags to Log flags?")))
        return false;
    m_checks->setChecks(AnalysisChecks::fromFlagsText(logFlags));
    return true;
}

} // namespace tessarine::level
