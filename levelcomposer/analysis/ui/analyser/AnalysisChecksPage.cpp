/*
 * Holds the chosen checks in one record and keeps the check boxes in step with it. A click writes
 * a flag into the record and then runs an updater for each box, so the boxes are redrawn from the
 * record and their state is not read back. Checks set from outside take the same way. The two
 * buttons only emit signals.
 */
#include "levelcomposer/analysis/ui/analyser/AnalysisChecksPage.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <algorithm>

namespace tessarine::level {

AnalysisChecksPage::AnalysisChecksPage() : m_all(m_texts.make<QCheckBox>("checkBoxAll", QT_TR_NOOP("All"))) {
    using Checks = AnalysisChecks;
    QLayout* objects =
        column({addBox(&Checks::objects, QT_TR_NOOP("Objects info")),
                addBox(&Checks::allObjects, QT_TR_NOOP("Show all objects types info"), &Checks::objects),
                addBox(&Checks::selectedObjectsInfo, QT_TR_NOOP("Show selected objects info"), &Checks::objects)});
    QLayout* machines =
        column({addBox(&Checks::machines, QT_TR_NOOP("Machines info")),
                addBox(&Checks::firstState, QT_TR_NOOP("Show First state if blank"), &Checks::machines), kStretch});
    QLayout* resources = column({addBox(&Checks::shared, QT_TR_NOOP("Shared res info")),
                                 addBox(&Checks::screens, QT_TR_NOOP("Screens res info")), kStretch});

    QPushButton* recalc = m_texts.button("OKButton", "", [this] { emit recalcClicked(); });
    QPushButton* save = m_texts.button("SaveButton", "", [this] { emit saveClicked(); });
    m_texts.add([=] {
        recalc->setText(message(Message::RecalcButton));
        save->setText(message(Message::SaveButton));
    });
    setLayout(row(
        {wrappingRow({column({m_all, kStretch}), objects, machines, resources}), column({recalc, save, kStretch})}));

    // Sets the four main flags alike. The options below them keep their own values and only become
    // clickable or greyed.
    connect(m_all, &QCheckBox::clicked, this, [this](bool on) {
        m_checks.machines = m_checks.objects = m_checks.shared = m_checks.screens = on;
        showChecks();
    });
}

void AnalysisChecksPage::setChecks(const AnalysisChecks& checks) {
    m_checks = checks;
    showChecks();
}

QCheckBox* AnalysisChecksPage::addBox(bool AnalysisChecks::*member, const char* text, bool AnalysisChecks::*needs) {
    // The member must have an entry in kAnalysisFlags, since the result of the search is
    // dereferenced at once.
    auto* box = m_texts.make<QCheckBox>(std::ranges::find(kAnalysisFlags, member, &AnalysisFlag::member)->name, text);
    connect(box, &QCheckBox::clicked, this, [this, member](bool on) {
        m_checks.*member = on;
        showChecks();
    });
    m_boxUpdates.emplace_back([=, this] {
        box->setChecked(m_checks.*member);
        // With "Objects info" off, "Show all objects types info" is greyed but keeps its tick.
        box->setEnabled(!needs || m_checks.*needs);
    });
    return box;
}

// setChecked() does not emit clicked, so a refresh cannot set off the handlers that call it.
void AnalysisChecksPage::showChecks() {
    m_all->setChecked(m_checks.machines && m_checks.objects && m_checks.shared && m_checks.screens);
    for (const auto& update : m_boxUpdates)
        update();
}

} // namespace tessarine::level
