/*
 * Lets an archive be opened and one of its effects be picked, then builds the package for that
 * pick. openArchive replaces the held archive and refills the list together, so a row of the list
 * is also the index of the effect in the archive. Ok shows while the list has entries, which
 * ensures that buildExportRes has an archive to work with after acceptance.
 */
#include "levelcomposer/editors/effect/ObjectEffectImportWizard.h"

#include "common/environment/FileChooser.h"
#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"
#include "common/ui/WaitCursor.h"
#include "project/storage/Warnings.h"

namespace tessarine::level {

ObjectEffectImportWizard::ObjectEffectImportWizard(const EditorServices& services, QWidget* parent)
    : QDialog(parent), m_services(services), m_path(withName(readOnlyLine({}), "pathToEffectArchive")),
      m_effects(named<QComboBox>("effectSelect")), m_ok(named<QPushButton>("nextPushButton", tr("Ok"))) {
    setObjectName("ObjectEffectImportWizard");
    setWindowTitle(tr("Import effect"));
    auto* open = named<QPushButton>("openEffectArchive", tr("Open"));
    auto* cancel = named<QPushButton>("cancelPushButton", tr("Cancel"));
    setLayout(column({group("groupBox", tr("Import effect archive path"), row({m_path, open})),
                      group("groupBox_2", tr("Select effect for import"), row({m_effects})), kStretch,
                      row({kStretch, m_ok, cancel})}));
    constexpr QSize kFirstSize(400, 200);
    setLeastWidth(*this, kFirstSize.width());
    resize(kFirstSize);
    // Nothing can be accepted until openArchive has found an effect.
    m_ok->hide();
    connect(open, &QPushButton::clicked, this, &ObjectEffectImportWizard::openArchive);
    connect(m_ok, &QPushButton::clicked, this, &QDialog::accept);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
}

void ObjectEffectImportWizard::openArchive() {
    const QString path = m_services.files.openFile(tr("Effect archive"), {}, tr("Glint Composer Files (*.elf *.eff)"));
    if (path.isEmpty())
        return;
    // The inner function confines the wait cursor to the opening, ahead of a possible error
    // message.
    Result<std::unique_ptr<EffectArchive>> opened = [&] {
        const WaitCursor waiting;
        return EffectArchive::open(path.trimmed());
    }();
    // A failed opening drops the former archive as well. The list then stays empty and Ok
    // disappears, so the old effects cannot be taken for those of the new path.
    m_archive = opened ? std::move(*opened) : nullptr;
    m_path->setText(path);
    m_effects->clear();
    m_effects->addItems(m_archive ? m_archive->effectNames() : QStringList());
    m_ok->setVisible(m_effects->count() > 0);
    if (!opened)
        reportError(m_services.panels.prompts(), path + '\n' + reasonOf(opened));
}

Result<EffectArchive::Package> ObjectEffectImportWizard::buildExportRes() const {
    return m_archive->buildExportRes(m_effects->currentIndex());
}

} // namespace tessarine::level
