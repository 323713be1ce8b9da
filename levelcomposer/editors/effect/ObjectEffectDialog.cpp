/*
 * Adds an import button to the effect editor and brings a chosen effect into the edited data. The
 * wizard supplies a package, importEffect makes blocks from it, and takeImportedProperties inserts
 * those that fit the current tab. The dialog may be bound to other data by the time a step is
 * done, so the binding is checked after the wizard and again after the import.
 */
#include "levelcomposer/editors/effect/ObjectEffectDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/WaitCursor.h"
#include "levelcomposer/editors/effect/ObjectEffectImportWizard.h"
#include "levelcomposer/exchange/EffectImport.h"
#include "project/storage/Warnings.h"

namespace tessarine::level {

void ObjectEffectDialog::addControls(QLayout&, QBoxLayout& rows) {
    // It goes with the content, and takes its unpacked archive along.
    QWidget* holder = rowWidget({});
    auto* wizard = new ObjectEffectImportWizard(services(), holder);
    QPushButton* start = button("importEffect", tr("Import Effect"), [this, wizard] { runImport(*wizard); });
    start->setEnabled(isEditable());
    holder->layout()->addWidget(start);
    rows.addWidget(holder, 0, Qt::AlignLeft);
}

void ObjectEffectDialog::runImport(ObjectEffectImportWizard& wizard) {
    // Becomes null if the data is deleted in the meantime, so a new object at the same address is
    // not mistaken for it.
    const QPointer<SpecialData> effect = specialData();
    const auto isStillBound = [&] { return effect && effect == specialData() && currentPage(); };
    if (wizard.exec() != QDialog::Accepted || !isStillBound())
        return;

    const Result<EffectArchive::Package> package = wizard.buildExportRes();
    std::optional<SpecialData::Blocks> imported;
    if (package) {
        const WaitCursor waiting;
        imported = importEffect(services().storage, *effect, package->itemPath, package->imagesBasePath);
        context().resources.reloaded();
    }
    if (package && !imported)
        return;
    // The order matters: `imported` has a value only if there was a package, and the insertion
    // relies on the bound data and page.
    if (!package || !isStillBound() || !takeImportedProperties(std::move(*imported)))
        reportError(context().prompts(), tr("The effect was not imported."), reasonOf(package));
}

bool ObjectEffectDialog::takeImportedProperties(SpecialData::Blocks imported) {
    bool added = false;
    for (SpecialBlock& block : imported) {
        // Blocks of other kinds are dropped, so the outcome depends on the tab that is open.
        if (block.kind != currentKind())
            continue;
        // Otherwise every imported effect would be listed under the caption of its kind.
        if (const QString name = block.pairs.value("NAME"); !name.isEmpty())
            block.pairs.setValue(specialData()->traits().nameKey, name);
        added = specialData()->insert({}, std::move(block)).has_value();
    }
    if (added)
        static_cast<LevelPage*>(currentPage())->selectRow(0, 0);
    return added;
}

} // namespace tessarine::level
