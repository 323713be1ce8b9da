/*
 * Keeps the project file's document, its bases as child items, and the marker that claims the
 * folder while the project is open. Opening looks for a foreign marker, reads the document, claims
 * the folder and then opens the listed bases one by one. Changes to the list of bases go into the
 * document, which saveProjectFile writes together with the options. m_owesProjectFile notes that
 * this failed, and saveBases then tries again before it saves the bases.
 */
#include "assetcomposer/base/TProject.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/LockedSaves.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/VanishedFolder.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QHash>

namespace tessarine::assets {

namespace {

// Both begin with a slash, since they are appended directly to a folder's path.
constexpr char kLockMarker[] = "/locked";
constexpr char kExportMarker[] = "/export.lock";

constexpr char kLockedText[] = "Возможно база открыта другим пользователем или\nдругим экземпляром Asset Composer. "
                               "Если Вы\n откроете проект то возможно произойдет повреждение\n или потеря данных! "
                               "Рекомендуется закрыть все\n использующие данный проект Asset Composer и\n убедится "
                               "что никто из пользователей не работает\n с этим проектом.\n Работа с данной базой "
                               "ресурсов заблокирована.";
constexpr char kExportingText[] = "В данный момент кто-то экспортирует проект и вам не следует редактировать базу, "
                                  "пока это не закончится";

// `isFit` is the caller's own test: open() demands a plain name of a listed base, addBase() a
// portable one of a new base. Names of version control are refused in both cases.
bool checkBaseName(Prompts& prompts, const QString& name, bool isFit) {
    if (isFit && !isVersionControl(name))
        return true;
    prompts.warn("Invalid base name", QString("\"%1\" cannot be the name of a resource base.").arg(name));
    return false;
}

/// A base owns its directory: deleting the base, or clearing it up, takes all that lies there.
bool checkBaseDirectory(Prompts& prompts, const QString& projectFolder, const QString& name) {
    const QString directory = projectFolder + '/' + name;
    // A file at any depth counts, hidden or not, and so does a file in the directory's own place.
    // Empty folders do not. The search ends with the first hit.
    const bool holdsFiles =
        QFileInfo(directory).isFile() ||
        QDirIterator(directory, QDir::Files | QDir::Hidden | QDir::System, QDirIterator::Subdirectories).hasNext();
    // Files are no hindrance where the base's own file lies among them, such as ui/ui.vova for
    // "ui". A base that removeBase took out of the project can so be added again.
    if (!holdsFiles || isStored(directory + '/' + name + ".vova"))
        return true;
    prompts.warn("Invalid base name",
                 QString("%1 already holds files that belong to no resource base.").arg(directory));
    return false;
}

} // namespace

TProject::TProject(BaseContext& context) : TTreeItem({}, nullptr), m_context(context) {}

TProject::~TProject() {
    releaseLock();
}

bool TProject::createProject(const QString& folder) {
    if (!makeFolder(folder) || !QDir(folder).isEmpty())
        return false;
    m_folder = QDir(folder).absolutePath();
    m_projectFile = m_folder + '/' + kFileName;
    m_document.file.path = m_projectFile;
    m_document.root = std::make_unique<XmlElement>("project");
    m_document.root->append("options");
    m_document.root->append("bases");
    // Only the marker is written here. The project file comes into being with saveProjectFile.
    claimFolder();
    return true;
}

bool TProject::open(const QString& folder, const QString& fileName, bool exported) {
    confineLinks(toPath(folder));
    removeLink(toPath(folder + kLockMarker));
    if (isMarkerHeld(toPath(folder + kLockMarker))) {
        const QString advice =
            QObject::tr("The file %1 stands for that. It may also have come along in a copy of the folder: "
                        "when nobody works there, delete it.");
        m_context.prompts.ask({.severity = Severity::Warning,
                               .title = "Предупреждение",
                               .text = kLockedText,
                               .informativeText = advice.arg(folder + kLockMarker)});
        return false;
    }
    // Unlike the marker above, a running export only brings a warning, and the project opens.
    if (isLockHeld(toPath(folder + kExportMarker)))
        m_context.prompts.warn("Упс!", kExportingText);

    // Read into a local first: when this fails, the members are unchanged and the folder is not
    // claimed.
    Result<XmlDocument> document = XmlDocument::read(folder + '/' + fileName, "project");
    if (!document) {
        m_context.prompts.critical("Error", "The project cannot be opened.\n" + reasonOf(document));
        return false;
    }
    m_document = *std::move(document);
    m_folder = QDir(folder).absolutePath();
    m_projectFile = m_folder + '/' + fileName;
    m_exported = exported;
    claimFolder();
    readOptions();
    // A name that is refused costs only that base. Its entry stays in the document, and the others
    // are opened.
    for (const auto& entry : m_document.root->ensureChild("bases").children()) {
        // A merge may have listed a base twice. Opened twice, the one would save over the other's changes.
        if (const QString name = entry->attribute("nm");
            !hasBase(name) && checkBaseName(m_context.prompts, name, isPlainName(name)))
            openBase(name);
    }
    return true;
}

void TProject::readOptions() {
    const XmlElement& options = m_document.root->ensureChild("options");
    m_options.hPivot = static_cast<PivotPlacement>(options.intAttribute("h_pivot"));
    m_options.vPivot = static_cast<PivotPlacement>(options.intAttribute("v_pivot"));
    m_options.vBorder = options.intAttribute("v_border");
    // These two are on when the document does not mention them, because the fallback is 1.
    m_options.contDynSave = options.intAttribute("cont_dyn_save", 1) != 0;
    m_options.showFontAlert = options.intAttribute("show_font_alert", 1) != 0;
}

// When neither kind of marker can be made, m_holdsLock stays false. The project opens all the
// same, and releaseLock then leaves alone whatever lies there.
void TProject::claimFolder() {
    const QString marker = m_folder + kLockMarker;
    m_holdsLock = writeFile(marker, QByteArray::fromStdString(markerText(toPath(marker)))).ok();
    if (m_holdsLock)
        return;
    // A full disk may still have room for an empty one, with a name beside it that tells whose it is.
    removeFile(marker);
    // makeLock answers with an error, so its negation means success.
    m_holdsLock = !makeLock(toPath(marker), {});
}

bool TProject::isOutdated() const {
    return m_document.hasSuccessor() || std::ranges::any_of(bases(), &TRootBase::isOutdated);
}

void TProject::releaseLock() {
    const QString marker = m_folder + kLockMarker;
    // The flag is cleared at once, so a second call does nothing. The marker may have been made in
    // either of claimFolder's two ways: what removeMarkedLock does not take goes as a plain file.
    if (std::exchange(m_holdsLock, false) && !removeMarkedLock(toPath(marker)))
        removeFile(marker);
}

bool TProject::saveProjectFile() {
    const char* question = "The project file has been changed by another program.\nReplace that version by yours?";
    std::unique_ptr<SaveLock> lock = lockForSaving(
        {&m_document.file, 1}, [&] { return m_context.prompts.confirm("Asset Composer", question, Answer::No); });
    // Without the lock the file stays as it is. The debt is dropped, too, or saveBases would come
    // back with the same question at each save.
    if (!lock) {
        m_owesProjectFile = false;
        return false;
    }
    XmlElement& options = m_document.root->ensureChild("options");
    options.setAttribute("h_pivot", static_cast<int>(m_options.hPivot));
    options.setAttribute("v_pivot", static_cast<int>(m_options.vPivot));
    options.setAttribute("v_border", m_options.vBorder);
    options.setAttribute("cont_dyn_save", m_options.contDynSave);
    options.setAttribute("show_font_alert", m_options.showFontAlert);

    // When the file was there before, its folder has to be there still; otherwise nothing is
    // written. A project that was never stored skips this test with an empty Status, which counts
    // as success.
    const Status found = m_document.file.version.exists() ? checkNotVanished(m_folder) : Status();
    const Status written = found ? m_document.write(m_folder + '/' + kFileName, false) : found;
    // Given back before the box below opens, so that nobody waits for the lock until the user has
    // answered.
    lock.reset();
    m_owesProjectFile = !written;
    if (!written)
        m_context.prompts.critical("Error", "The project file was not saved.\n" + reasonOf(written));
    return written.ok();
}

bool TProject::saveBases(bool notify) {
    // A base that the project file does not name would be gone after the next start.
    bool saved = !m_owesProjectFile || saveProjectFile();
    // save() stands before `&& saved`, so the remaining bases are saved even after one has failed.
    for (TRootBase* base : bases())
        saved = base->save(notify) && saved;
    return saved;
}

void TProject::autoSaveBases(Change change) {
    for (TRootBase* base : bases()) {
        if (base->owesSave())
            base->autoSave(change);
    }
}

// The count goes down first, so that the bases are asked to save with this batch no longer
// counted.
TProject::Batch::~Batch() {
    --m_project.m_batches;
    m_project.autoSaveBases();
}

TRootBase* TProject::openBase(const QString& name) {
    m_context.openingBase(m_folder);
    auto base = std::make_unique<TRootBase>(name, *this);
    if (m_exported)
        base->loadExported();
    else
        base->load();
    // The base joins the tree only after loading. Until then bases() and hasBase() do not know it.
    return appendChild(std::move(base));
}

TRootBase* TProject::addBase(const QString& name) {
    // The first test that fails ends it with null. A name already taken is refused silently, while
    // the other two tests warn the user.
    if (hasBase(name) || !checkBaseName(m_context.prompts, name, isPortableName(name)) ||
        !checkBaseDirectory(m_context.prompts, m_folder, name))
        return nullptr;
    m_document.root->ensureChild("bases").append("base").setAttribute("nm", name);
    return openBase(name);
}

// Compares the names as paths, since each stands for a directory: two spellings of one directory
// are one base.
bool TProject::hasBase(const QString& name) const {
    const auto wanted = comparablePath(toPath(name));
    return std::ranges::any_of(bases(),
                               [&](const TRootBase* base) { return comparablePath(toPath(base->name())) == wanted; });
}

bool TProject::removeBase(TRootBase& base) {
    XmlElement& list = m_document.root->ensureChild("bases");
    // All entries of the name have to go, or the base would be back at the next opening. They are
    // collected first, because taking one out changes the list that the loop walks through.
    std::vector<XmlElement*> entries;
    for (const auto& entry : list.children()) {
        if (entry->attribute("nm") == base.name())
            entries.push_back(entry.get());
    }
    std::vector<std::unique_ptr<XmlElement>> taken;
    for (XmlElement* entry : entries)
        taken.push_back(list.take(*entry));
    // The base leaves the tree only once the project file is stored without it. After a failure
    // the entries are put back, though at the end of the list, and the base stays open.
    if (!saveProjectFile()) {
        for (std::unique_ptr<XmlElement>& entry : taken)
            list.append(std::move(entry));
        return false;
    }
    removeChild(base, Files::Keep);
    return true;
}

TRootBase* TProject::firstBase() const {
    // The cast, like the one in bases(), relies on a project having nothing but bases as its
    // children.
    return static_cast<TRootBase*>(child(0));
}

TRootBase* TProject::gameBase() const {
    const std::vector<TRootBase*> all = bases();
    const auto named = std::ranges::find(all, m_gameBaseName, &TRootBase::name);
    // Without a chosen name the first base serves. A chosen name that no base has gives null, not
    // some other base.
    return m_gameBaseName.isEmpty() ? firstBase() : named != all.end() ? *named : nullptr;
}

std::vector<TRootBase*> TProject::bases() const {
    std::vector<TRootBase*> found;
    for (int row = 0; row < childCount(); ++row)
        found.push_back(static_cast<TRootBase*>(child(row)));
    return found;
}

// Gives null for an unknown id, and the first match should several resources have the same one.
TBaseResource* TProject::resourceById(int id) {
    const std::vector<TBaseResource*> resources = all<TBaseResource>();
    const auto found = std::ranges::find(resources, id, &TBaseResource::id);
    return found != resources.end() ? *found : nullptr;
}

void TProject::cropOldProjectImages() {
    for (TImageResource* image : all<TImageResource>()) {
        // Another image may show another part of the file.
        if (!image->enclosingFolder()->userOfFile(image->fileName(), image) &&
            image->frame().setBorder(image->frame().bs))
            image->writeImageXml();
    }
    for (TAnimationResource* animation : all<TAnimationResource>()) {
        // Counts the frames that name each file, regardless of case. With "A.png", "a.png" and
        // "b.png" the counts are 2 and 1, so only the third frame is changed: the other two share
        // a file, and changing it for one would affect the other.
        QHash<QString, int> users;
        for (int index = 0; index < animation->frameCount(); ++index)
            ++users[animation->frame(index)->src.toLower()];
        for (int index = 0; index < animation->frameCount(); ++index) {
            TFrame& frame = *animation->frame(index);
            if (users.value(frame.src.toLower()) == 1)
                frame.setBorder(frame.bs);
        }
        animation->writeXml();
    }
    // Asked for once, after the last change, and as a kind that is written as soon as the edit is
    // over.
    autoSaveBases(Change::Files);
}

} // namespace tessarine::assets
