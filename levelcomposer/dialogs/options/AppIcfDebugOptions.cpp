#include "levelcomposer/dialogs/options/AppIcfDebugOptions.h"

#include "common/environment/Log.h"
#include "common/ui/Controls.h"

#include <QRegularExpressionValidator>

namespace tessarine::level {

namespace {

constexpr int kHighestDebuggerPort = 999'999'999;

} // namespace

AppIcfDebugOptions::AppIcfDebugOptions(EditorSettings& settings) {
    AppIcfOptions& icf = settings.icf;
    QLineEdit* address = m_fields.line("debugIPEdit", icf.debuggerIP);
    const QString number = "(?:[0-1]?[0-9]?[0-9]|2[0-4][0-9]|25[0-5])";
    address->setValidator(
        new QRegularExpressionValidator(QRegularExpression(QString(R"(%1\.%1\.%1\.%1)").arg(number)), this));
    QWidget* debug = formWidget(
        {{{}, m_fields.check("debugCheckBox", tr("Debug enabled"), icf.debugEnabled)},
         {{}, m_fields.check("mMessagesBox", tr("Marmalade messages"), icf.sysErrorDontStop)},
         {tr("Debugger IP"), address},
         {tr("Debugger Port"), m_fields.number("debugPortEdit", 1, kHighestDebuggerPort, icf.debuggerPort)}});

    const QStringList editorLevels{"0 - None",
                                   tr("1 - File opertions"),
                                   tr("2 - State Mchine Objects"),
                                   "3 - Add/Delete Script objects",
                                   "4 - Add/Delete Objects",
                                   "5 - Multiuser logs",
                                   "6 - All"};
    const QStringList assetLevels{"0 - None", "1 - Add/Delete Objects", "2 - All"};
    setLayout(column({group(tr("Debug"), {debug}),
                      group(tr("Level Composer Log level"),
                            {m_fields.choice("logLevelComboBox", editorLevels, settings.project.editorLogMode)}),
                      group(tr("Asset Composer Log level"), {m_fields.choice("logLevelComboBox_resources", assetLevels,
                                                                             settings.project.assetComposerLogMode)}),
                      group(tr("Log path"), {readOnlyLine(logFileDir())}), kStretch}));
}

} // namespace tessarine::level
