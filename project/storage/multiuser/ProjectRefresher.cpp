/*
 * Brings the open project up to date with files that other users have changed. Layouts are matched
 * with the project file first, then screens and folders, then scenes. What the screen files hold
 * is gathered in LayoutNews and applied once the reading has succeeded, so a failed attempt leaves
 * the screens as they were and can be repeated. Each screen and scene remembers the FileVersion it
 * was read from, which decides whether its file is news. m_edited, the item in edit mode, is asked
 * for along the way, since rereading it would overwrite unsaved work.
 */
#include "project/storage/multiuser/ProjectRefresher.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/LayoutXml.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/multiuser/LayoutTwins.h"
#include "project/storage/multiuser/PatientReading.h"
#include "project/storage/multiuser/UsedIds.h"

namespace tessarine::level {

namespace {

using ImageReport = ModelContext::ImageReport;

/// Gives `tree` the rows of `wanted`. A folder that both have stays the same item.
void takeOverRows(FolderTree& tree, FolderTree wanted) {
    // What is still in `former` at the end goes with it: these are the folders that the new tree
    // no longer has.
    FolderTree former = std::exchange(tree, {});
    while (!wanted.rows().empty()) {
        const FolderTree::Row& row = wanted.rows().front();
        // The id is copied out because `row` refers into `wanted`, which the removal changes.
        if (const int screenId = row.screenId; !row.folder) {
            wanted.removeScreen(screenId);
            tree.insertScreen(screenId);
            continue;
        }
        std::unique_ptr<ProjectFolder> folder = wanted.takeFolder(row.folder.get());
        // Noted now, because `folder` may be exchanged below for the known item, whose own screens
        // are taken out.
        const QList<int> screenIds = folder->screenIds();
        // A folder without an id cannot be matched with a former one, so it comes in as a new
        // item.
        if (ProjectFolder* known = folder->id() == kNoId ? nullptr : former.folderById(folder->id())) {
            // Runs over a copy of the list, since removing a screen changes the original.
            for (const int id : QList<int>(known->screenIds()))
                former.removeScreen(id);
            // A folder in edit mode may have a new name that no file holds yet.
            if (!known->isChanged())
                known->setNameWithoutCheck(folder->getName());
            known->setUnknownXml(folder->unknownXml());
            folder = former.takeFolder(known);
        }
        ProjectFolder& placed = tree.insertFolder(std::move(folder));
        for (const int id : screenIds)
            tree.insertScreen(id, &placed);
    }
}

// Takes a root that it may change, since ensureChild adds a missing "layouts" element. Such a root
// then gives an empty list.
QStringList layoutNamesOf(XmlElement& projectRoot) {
    QStringList names;
    for (const XmlElement* entry : projectRoot.ensureChild("layouts").children("layout"))
        names << entry->attribute(kNameProperty);
    return names;
}

/// A layout that comes while a scene is being edited has missed what was switched there, and what the objects were like
/// at that moment. The files tell what was shared before. The other layouts still have the objects so, while the one
/// that is edited may have changed its own since.
void catchUpOnEdit(Layout& layout, const StorageContext& context, PropertyOwner* edited) {
    // With a screen or nothing in edit mode the id is kNoId, and there is no scene to catch up on.
    const int id = qobject_cast<Scene*>(edited) ? edited->id() : kNoId;
    if (!layout.getSceneById(id))
        return;
    // Holds the scene as the first readable file of another layout has it. It stands in as witness
    // until a layout in memory is found to have the scene.
    Layout before(layout.context(), layout.getName(), layout.variant());
    const Layout* witness = &before;
    for (const auto& other : context.document.layouts()) {
        const QString path = context.stored.paths.splitFile(SplitKind::Scene, other->getName(), id);
        if (const auto file = readXmlFile(path); file && !before.getSceneById(id))
            before.addScene(ElementReader(layout.context()).readScene(**file));
        other->restoreState();
        // A twin that is not being edited wins over the edited scene. With the edited one in A and
        // a twin in B, the witness goes from `before` to A and on to B. With A alone it stays at
        // A.
        if (const Scene* scene = other->getSceneById(id); scene && (witness == &before || scene != edited))
            witness = other.get();
    }
    // The order matters: first the state in the files, then the one in memory, so the later state
    // has the last word.
    for (const Layout* leading : {&std::as_const(before), witness}) {
        if (const Scene* scene = leading->getSceneById(id))
            layout.followScene(*scene, *leading);
    }
    // No undo leads back behind this.
    layout.forgetStates();
}

// Compares pointers and not just ids, since the twins in the other layouts have the same id.
bool holds(const Layout& layout, const PropertyOwner* item) {
    return item && (layout.getScreenById(item->id()) == item || layout.getSceneById(item->id()) == item);
}

} // namespace

// A project that is not split into files has nothing to follow here, which counts as success.
bool ProjectRefresher::updateProject() {
    return m_context.stored.saveMode != SaveMode::Split ||
           readPatiently(m_context.prompts, m_context.clock,
                         [this](Prompts& prompts) { return updateProject(prompts); });
}

// False tells readPatiently to try again. A repeated attempt skips what an earlier one has brought
// up to date, since the file versions have been noted by then.
bool ProjectRefresher::updateProject(Prompts& prompts) {
    ProjectDocument& document = m_context.document;
    const ImageReport report(document.context(), ImageReport::Tell::News);
    const std::optional<ProjectFile> file = ProjectFile::read(m_context.stored.paths.projectFile(), prompts);
    // Runs before the loop over the layouts, which then includes the new ones and no longer meets
    // the deleted ones.
    if (!file || file->saveMode != SaveMode::Split || !followLayouts(*file, prompts))
        return false;
    bool whole = m_context.stored.resources.loadResourceBase(prompts);

    FolderTree tree = loadFolderTree(document.context(), file->folders());
    std::vector<LayoutNews> allNews;
    for (const auto& layout : document.layouts())
        whole &= readLayout(allNews.emplace_back(LayoutNews{layout.get(), &prompts}), tree.getScreenIDs());
    // Half of the news would pass for all of it, and the next save would write over the other half.
    if (!whole)
        return false;
    // Ending edit mode writes files, so what has been read is out of date and the update starts
    // over. It cannot go round for ever on the same edits: saveEdits succeeds only when m_edited
    // is null, and without it losesEdits is false.
    if (std::ranges::any_of(allNews, [this](const LayoutNews& news) { return losesEdits(news); }))
        return saveEdits() && updateProject(prompts);

    if (file->text != m_context.stored.projectText || !std::ranges::all_of(allNews, &LayoutNews::isEmpty)) {
        for (LayoutNews& news : allNews)
            apply(news);
        // Needs the news of all layouts in place, and needs `tree` before the next line moves it
        // away.
        adoptMissingScreens(document.layouts(), tree.getScreenIDs());
        applyProjectFile(*file, std::move(tree));
        emit m_context.structureReread();
    }
    // The edited scene comes last: the other layouts then follow it, and what has left it must be known in its new
    // place.
    const int editedId = m_edited ? m_edited->id() : kNoId;
    for (const bool isEdited : {false, true}) {
        for (const auto& layout : document.layouts()) {
            for (Scene* scene : layout->getScenes()) {
                if ((scene->id() == editedId) == isEdited &&
                    isStored(m_context.stored.paths.splitFile(SplitKind::Scene, layout->getName(), scene->id())))
                    whole &= updateScene(*layout, *scene, Look::InPassing, prompts);
            }
        }
    }
    // Also runs when a scene could not be read, so the lock states are current even after a
    // partial update.
    for (const auto& layout : document.layouts())
        m_locks.checkScenesLock(*layout);
    return whole;
}

// The short form of the update, for layouts alone. It reads the project file but leaves
// projectText as it is, so a later updateProject still finds the other changes in it.
bool ProjectRefresher::updateLayouts() {
    const StoredProject& stored = m_context.stored;
    m_unlistedLayouts.removeAll(nullptr);
    const Result<QByteArray> text = readFile(stored.paths.projectFile());
    // Where a network disk was connected an empty folder can be left, into which all work would vanish.
    const bool isUnchanged = text ? *text == stored.projectText : QFileInfo::exists(stored.paths.projectFile());
    // Unlisted layouts have come from a file whose text was not kept. If a colleague adds one and
    // deletes it again, the text may equal projectText once more while the layout is still in
    // memory, so equal text proves nothing then.
    if (m_unlistedLayouts.isEmpty() && isUnchanged)
        return true;
    const std::optional<ProjectFile> file = ProjectFile::read(stored.paths.projectFile(), m_context.prompts);
    // A namesake or a checkout has done this, and nobody would read what is written beside it.
    if (file && file->saveMode != SaveMode::Split)
        return reportError(m_context.prompts,
                           QObject::tr("The project has become one file again. Please reopen it.\n%1")
                               .arg(stored.paths.projectFile()));
    return file && followLayouts(*file, m_context.prompts);
}

// New layouts come in before deleted ones go. If "A" has been replaced by "B", takeOut then finds
// "B" to make current and need not fall back on none.
bool ProjectRefresher::followLayouts(const ProjectFile& file, Prompts& prompts) {
    if (!addNewLayouts(file, prompts))
        return false;
    takeOutDeletedLayouts(layoutNamesOf(*file.root));
    return true;
}

void ProjectRefresher::takeOutDeletedLayouts(const QStringList& present) {
    ProjectDocument& document = m_context.document;
    // One that no project file has named yet is this user's own.
    const QStringList listed = layoutNamesOf(*parseXml(m_context.stored.projectText));
    QStringList gone;
    for (const auto& layout : document.layouts()) {
        const QString& name = layout->getName();
        // Gone from the file is not enough. A layout that this user has just created is in neither
        // `listed` nor m_unlistedLayouts and so stays.
        if (!present.contains(name) && (listed.contains(name) || m_unlistedLayouts.contains(layout.get())))
            gone << name;
    }
    const Layout* former = document.currentLayout();
    // Leaving such a layout writes what is in edit mode there, which comes here again: another one is then current.
    const bool wasEditing =
        std::ranges::any_of(gone, [&](const QString& name) { return holds(*document.layoutByName(name), m_edited); });
    // The list may be shorter than `gone`, since a nested call can have taken a layout out
    // already. When nothing is left for this call, it gives no message of its own.
    const QStringList takenOut = takeOut(gone);
    if (takenOut.isEmpty())
        return;
    QStringList lines;
    for (const QString& name : takenOut)
        lines << QObject::tr("Another user has deleted the layout \"%1\".").arg(name);
    if (const Layout* current = document.currentLayout(); current && (wasEditing || current != former))
        lines << QObject::tr("You are now in \"%1\".").arg(current->getName());
    if (wasEditing)
        lines << QObject::tr("Your unsaved changes have come along, except those to a screen's own values and to "
                             "objects that are not synchronised: these belonged to the deleted layout.");
    m_context.prompts.warn(message(Message::Warning), lines.join('\n'));
}

bool ProjectRefresher::addNewLayouts(const ProjectFile& file, Prompts& prompts) {
    ProjectDocument& document = m_context.document;
    for (const XmlElement* entry : file.layouts().children("layout")) {
        const QString name = entry->attribute(kNameProperty);
        // A name in deletedLayoutNames is passed over, or this user's own deletion would be undone
        // here. The name also becomes part of the paths that are read, so it has to be a plain
        // one.
        if (document.layoutByName(name) || document.deletedLayoutNames().contains(name) || !isPlainName(name))
            continue;
        std::unique_ptr<Layout> layout = readLayoutEntry(document.context(), *entry);
        const QList<int> screenIds = document.folderTree().getScreenIDs();
        LayoutNews news{layout.get(), &prompts};
        // The layout still belongs to this function alone, so a failure drops it and the document
        // has not seen a half-read one.
        if (!m_context.stored.resources.loadResourceBase(prompts) || !readLayout(news, screenIds))
            return false;
        apply(news);
        readProfiles(*layout, *entry);
        keepUnknownChildren(*layout, *entry);
        // Has to come before addLayout: catchUpOnEdit looks for its witness among the document's
        // layouts and would otherwise come upon the new layout itself.
        catchUpOnEdit(*layout, m_context, m_edited);
        // Remembered as unlisted until applyProjectFile keeps a project text that names it.
        m_unlistedLayouts << &document.addLayout(std::move(layout));
        adoptMissingScreens(document.layouts(), screenIds);
    }
    return true;
}

// Takes the layouts out of the document without touching their files, and returns the names of
// those that were really there. The current layout is left first, so that the document does not
// point to one that is going. If none stays, there is no current layout.
QStringList ProjectRefresher::takeOut(const QStringList& layoutNames) {
    ProjectDocument& document = m_context.document;
    const QString currentName = document.currentLayout() ? document.currentLayout()->getName() : QString();
    if (layoutNames.contains(currentName)) {
        const auto stays = [&](const auto& layout) { return !layoutNames.contains(layout->getName()); };
        const auto next = std::ranges::find_if(document.layouts(), stays);
        // What is in edit mode there is written into the other layouts at this point.
        document.setCurrentLayout(next == document.layouts().end() ? nullptr : next->get());
    }
    QStringList takenOut;
    for (const QString& name : layoutNames) {
        if (auto layout = document.deleteLayout(document.layoutByName(name))) {
            takenOut << name;
            m_unlistedLayouts.removeAll(layout.get());
            // Kept alive, because callers further up may still hold references to the layout and
            // its scenes. reportDeleted recognises such a layout by its missing index in the
            // document.
            m_takenOutLayouts.push_back(std::move(layout));
        }
    }
    // The files are not this user's to delete.
    if (!takenOut.isEmpty())
        document.clearDeletedLayoutNames();
    return takenOut;
}

// Goes back to the layouts that the files have. Those that projectText does not name are taken
// out, and updateProject reads in what the project file names.
void ProjectRefresher::restoreLayouts() {
    ProjectDocument& document = m_context.document;
    const QStringList known = layoutNamesOf(*parseXml(m_context.stored.projectText));
    QStringList added;
    for (const auto& layout : document.layouts()) {
        if (!known.contains(layout->getName()))
            added << layout->getName();
    }
    takeOut(added);
    // Needed before updateProject, since addNewLayouts passes over the names in this list and a
    // layout deleted here would not come back. takeOut clears the list too, but not when it has
    // taken nothing out.
    document.clearDeletedLayoutNames();
    updateProject();
}

// Says whether a file is worth reading, not whether its content differs. That is settled
// afterwards with hasContentOf, and a file that was merely written again just has its new version
// noted.
bool ProjectRefresher::isNews(const FileVersion& known, const QString& path, Look look) {
    return look == Look::Anew || (look == Look::InPassing ? known.seemsOutdated(path) : known.isOutdated(path));
}

// Needs an item in m_edited. Without changes there is nothing to lose, so the answer is false and
// no question is asked. Confirming means reading the new version, hence the negation.
bool ProjectRefresher::prefersEdits(const QString& path) {
    const QString question =
        QObject::tr("Another program has changed this file while you were editing it:\n%1\n"
                    "Read the new version? Your changes are then lost. Otherwise they replace it.");
    return m_edited->isChanged() &&
           !m_context.prompts.confirm(message(Message::Warning), question.arg(path), Answer::No);
}

bool ProjectRefresher::keepsEdits(Screen& screen, const QString& path) {
    if (&screen != m_edited)
        return false;
    // The end of edit mode writes a deleted file anew.
    if (!QFileInfo::exists(path))
        return true;
    if (!prefersEdits(path))
        return false;
    // The unread file now counts as known, so the same question does not come up again at the next
    // look.
    screen.setFileVersion(FileVersion::of(path));
    return true;
}

// Settles a changed file of the edited scene for its twins in all layouts. `copy` is whichever
// twin was looked at first and need not be the edited one.
bool ProjectRefresher::updateEdited(Scene& copy, const QString& path, Prompts& prompts) {
    const FileVersion version = FileVersion::of(path);
    // The end of edit mode writes a deleted file anew.
    if (!version.exists())
        return true;
    // Same content under a new version: noting it is enough, and the user is not asked.
    if (version.hasContentOf(copy.fileVersion())) {
        copy.setFileVersion(version);
        return true;
    }
    const bool keeps = prefersEdits(path);
    // One answer counts for all layouts.
    const QPointer<PropertyOwner> edited = std::exchange(m_edited, nullptr);
    // m_edited is null from here on. Otherwise updateScene below would see the edited id and come
    // straight back into this function.
    LayoutTwins twins(m_context);
    bool whole = true;
    for (const Twin<Scene>& twin : twins.twinsOf<Scene>(copy.id())) {
        const QString file = m_context.stored.paths.splitFile(SplitKind::Scene, twin.layout->getName(), copy.id());
        // If the user keeps edits made in A, A's scene just takes over the version of its file,
        // while B and C are read anew from theirs.
        if (keeps && twin.item == edited) {
            twin.item->setFileVersion(FileVersion::of(file));
        } else if (isStored(file)) {
            // What has followed the edits in memory goes with them.
            whole &= updateScene(*twin.layout, *twin.item, Look::Anew, prompts);
        } else {
            // Of a layout that somebody has deleted. It must not lead the others.
            twin.item->setFileVersion({});
        }
    }
    // The QPointer has become null if the scene was destroyed meanwhile, so no dangling pointer is
    // put back.
    m_edited = edited;
    // The next edit would otherwise pass for the latest work in every layout.
    if (!keeps && whole)
        twins.follow(twins.leadOf<Scene>(copy.id()));
    return whole;
}

// True if applying the news would take the edited item away: a screen that has gone, or a scene
// left without a place. Take scene 7 on screens 1 and 2. If just screen 1 is replaced, screen 2
// still shows it and nothing is lost. If both are replaced or gone and no screen in the news lists
// 7, the edits would be lost.
bool ProjectRefresher::losesEdits(const LayoutNews& news) const {
    if (!m_edited || !m_edited->isChanged())
        return false;
    const int id = m_edited->id();
    const Scene* scene = news.layout->getSceneById(id);
    const QList<Screen*> screens = scene ? scene->getParentScreens() : QList<Screen*>();
    const auto isReplaced = [&](const Screen* screen) {
        return news.screens.contains(screen->id()) || news.goneScreens.contains(screen->id());
    };
    const auto showsIt = [id](const auto& screen) {
        return ElementReader::sceneIdsOf(*screen.second.root).contains(id);
    };
    return news.goneScreens.contains(id) || (!screens.isEmpty() && std::ranges::all_of(screens, isReplaced) &&
                                             std::ranges::none_of(news.screens, showsIt));
}

// Relies on the receivers of editedLeaves to end edit mode before the signal returns. If m_edited
// is still set afterwards, edit mode goes on and the caller must not apply its news.
bool ProjectRefresher::saveEdits() {
    // The item may be destroyed while edit mode ends, and the QPointer then turns null.
    const QPointer<PropertyOwner> item = m_edited;
    emit m_context.editedLeaves();
    if (m_edited)
        return false;
    // Of a failure the user has been told.
    if (item && !item->isChanged())
        m_context.prompts.warn(message(Message::Warning),
                               QObject::tr("\"%1\" has been taken away while you were editing it.\nYour changes are in "
                                           "its file. Reopening the project offers lost scenes.")
                                   .arg(item->getName()));
    return true;
}

// True means that the caller has to give up on the item. An item that has had no file yet is not a
// deleted one, so it needs a known version and a missing file. reportError returns false, which
// the negation turns round.
template <typename Item>
bool ProjectRefresher::reportDeleted(const Layout& layout, const Item& item, const QString& path, Prompts& prompts) {
    // Of a deleted layout the user has been told.
    if (m_context.document.layoutIndex(&layout) < 0)
        return true;
    if (!item.fileVersion().exists() || isStored(path))
        return false;
    return !reportError(prompts, QObject::tr("Another user has deleted \"%1\".\n%2").arg(item.getName(), path));
}

// The way in for a scene about to be edited. BeforeEditing asks isOutdated and does not settle for
// seemsOutdated, since work on old content would later replace the new.
bool ProjectRefresher::updateScene(const Layout& layout, Scene& scene) {
    const ImageReport report(layout.context(), ImageReport::Tell::News);
    return updateScene(layout, scene, Look::BeforeEditing, m_context.prompts);
}

bool ProjectRefresher::updateScene(const Layout& layout, Scene& scene, Look look, Prompts& prompts) {
    const ProjectPaths& paths = m_context.stored.paths;
    const QString path = paths.splitFile(SplitKind::Scene, layout.getName(), scene.id());
    if (!isNews(scene.fileVersion(), path, look))
        return true;
    // Compares ids, so a twin in another layout also goes to updateEdited and the scenes stay
    // together.
    if (qobject_cast<Scene*>(m_edited) && m_edited->id() == scene.id())
        return updateEdited(scene, path, prompts);
    if (reportDeleted(layout, scene, path, prompts))
        return false;
    const SplitFile file = SplitFile::read(paths, SplitKind::Scene, layout.getName(), scene.id(), prompts);
    if (!file.root)
        return false;
    // Look::Anew goes past this shortcut: the scene in memory may have followed edits that are to
    // be dropped, although its file is still the same.
    if (look != Look::Anew && file.version.hasContentOf(scene.fileVersion())) {
        scene.setFileVersion(file.version);
        return true;
    }
    // The scene may show images that came with it.
    if (!m_context.stored.resources.loadResourceBase(prompts))
        return false;

    ElementReader reader(m_context.document.context());
    // The Scene object stays and takes on the new content, so pointers to it remain valid. Its
    // version is set before the former scenes are looked at, which ends a chain that leads back
    // here.
    reader.rereadScene(scene, *file.root);
    scene.setFileVersion(file.version);
    noteIds(reader);
    emit m_context.sceneReread(&scene);
    return updateFormerScenes(layout, scene, prompts);
}

/// Seen in its former scene too, an object that a colleague has moved would outlive its deletion.
bool ProjectRefresher::updateFormerScenes(const Layout& layout, Scene& scene, Prompts& prompts) {
    QVector<SceneObject*> objects;
    scene.collectChildren(objects, false);
    QSet<int> ids;
    for (const SceneObject* object : std::as_const(objects))
        ids << object->id();
    // A set, since several objects may have come from the same scene. If object 12 moves from
    // scene 3 to scene 5, rereading 5 leaves it in both, and rereading 3 takes it out there.
    QSet<Scene*> formerScenes;
    for (const SceneObject* object : layout.allObjects()) {
        if (ids.contains(object->id()) && object->holdingScene() != &scene)
            formerScenes << object->holdingScene();
    }
    return std::ranges::all_of(formerScenes, [&](Scene* former) {
        const QString path = m_context.stored.paths.splitFile(SplitKind::Scene, layout.getName(), former->id());
        // He may have deleted that scene afterwards.
        return !isStored(path) || updateScene(layout, *former, Look::BeforeEditing, prompts);
    });
}

// Like updateProject, but for one screen before it is edited: read, see to endangered edits, then
// apply. If the news is empty, structureReread is not emitted.
bool ProjectRefresher::updateScreen(Screen& screen) {
    LayoutNews news{&screen.layout(), &m_context.prompts, Look::BeforeEditing};
    if (!readScreen(news, screen.id()))
        return false;
    if (news.isEmpty())
        return true;
    if (losesEdits(news))
        return saveEdits() && updateScreen(screen);
    if (!m_context.stored.resources.loadResourceBase(m_context.prompts))
        return false;
    apply(news);
    emit m_context.structureReread();
    return true;
}

// Fills `news` and leaves the layout's structure alone. On false the news is incomplete and has to
// be dropped.
bool ProjectRefresher::readLayout(LayoutNews& news, const QList<int>& screenIds) {
    const Layout& layout = *news.layout;
    // A screen that the project file has never named is this user's own, and not yet saved.
    const std::unique_ptr<XmlElement> seen = parseXml(m_context.stored.projectText);
    const QList<int> seenIds = loadFolderTree(layout.context(), seen->ensureChild("folders")).getScreenIDs();
    for (const Screen* screen : layout.getScreens()) {
        // Say screen 9 is missing from `screenIds`. It counts as gone if projectText named it or
        // it has had a file. Otherwise it was created here and stays.
        if (!screenIds.contains(screen->id()) && (seenIds.contains(screen->id()) || screen->fileVersion().exists()))
            news.goneScreens << screen->id();
    }
    // A listed screen without a file in this layout is not a failure. The first screen that cannot
    // be read ends the search.
    return std::ranges::all_of(screenIds, [&](int id) {
        const QString path = m_context.stored.paths.splitFile(SplitKind::Screen, layout.getName(), id);
        return !isStored(path) || readScreen(news, id);
    });
}

bool ProjectRefresher::readScreen(LayoutNews& news, int screenId) {
    const ProjectPaths& paths = m_context.stored.paths;
    const QString& layoutName = news.layout->getName();
    Screen* known = news.layout->getScreenById(screenId);
    const QString path = paths.splitFile(SplitKind::Screen, layoutName, screenId);
    if (known && (!isNews(known->fileVersion(), path, news.look) || keepsEdits(*known, path)))
        return true;
    if (known && reportDeleted(*news.layout, *known, path, *news.prompts))
        return false;

    SplitFile file = SplitFile::read(paths, SplitKind::Screen, layoutName, screenId, *news.prompts);
    if (!file.root)
        return false;
    if (known && file.version.hasContentOf(known->fileVersion())) {
        known->setFileVersion(file.version);
        return true;
    }
    // Scenes that the screen lists and the layout lacks are read here, while giving up is still
    // possible. apply has no way to report a failure.
    for (const int id : ElementReader::sceneIdsOf(*file.root)) {
        if (news.layout->getSceneById(id) || news.newScenes.contains(id))
            continue;
        // Two new screens that share a scene have it read once. A failed read leaves an entry
        // without a root, which apply would dereference, so the news is of no use after false.
        news.newScenes[id] = SplitFile::read(paths, SplitKind::Scene, layoutName, id, *news.prompts);
        if (!news.newScenes[id].root)
            return false;
    }
    news.screens[screenId] = std::move(file);
    return true;
}

// Expects news that was read without failure. Scenes go in before the screens that list them.
void ProjectRefresher::apply(LayoutNews& news) {
    Layout& layout = *news.layout;
    ElementReader reader(m_context.document.context());
    for (const auto& [id, file] : news.newScenes) {
        Scene& scene = layout.addScene(reader.readScene(*file.root));
        scene.setFileVersion(file.version);
        scene.setChanged(false);
    }

    QSet<int> formerScenes;
    for (const auto& [id, file] : news.screens) {
        if (Screen* screen = layout.getScreenById(id)) {
            // Noted before the rereading, after which the screen has its new list.
            for (const int sceneId : screen->getSceneIds())
                formerScenes << sceneId;
            reader.rereadScreen(*screen, *file.root);
        } else {
            reader.readScreen(layout, *file.root);
        }
        layout.getScreenById(id)->setFileVersion(file.version);
    }
    noteIds(reader);

    // The files are the other user's affair: a scene that has only moved must not be deleted by this user's next save.
    const QSet<int> removedScreens = layout.removedScreens();
    const QSet<int> removedScenes = layout.removedScenes();
    for (const int id : news.goneScreens)
        layout.removeScreen(*layout.getScreenById(id));
    // Looks each scene up again, since it may have gone along with a removed screen.
    for (const int id : formerScenes) {
        if (Scene* scene = layout.getSceneById(id))
            layout.removeScene(*scene);
    }
    // Sets both lists back to what they were before the removals above, so this user's own earlier
    // deletions remain in them.
    layout.setRemoved(removedScreens, removedScenes);
}

// The last step of taking over the structure. From here on the kept text describes what is in
// memory, and the next update measures news and deletions against it.
void ProjectRefresher::applyProjectFile(const ProjectFile& file, FolderTree tree) {
    ProjectDocument& document = m_context.document;
    takeOverRows(document.folderTree(), std::move(tree));
    if (const Layout* current = document.currentLayout())
        document.folderTree().matchScreens(current->getScreenIds());
    for (const ProjectFolder* folder : document.folderTree().folders())
        noteUsedId(m_context, folder->id());

    for (const XmlElement* entry : file.layouts().children("layout")) {
        if (Layout* layout = document.layoutByName(entry->attribute(kNameProperty)))
            readProfiles(*layout, *entry);
    }
    // Set after the screens have been applied. If an update fails earlier, the old text stays and
    // the next attempt sees the difference again.
    m_context.stored.projectText = file.text;
    m_unlistedLayouts.clear();
}

// To be called after a reader has read from the files of others, so that the ids it met there are
// noted as used here too.
void ProjectRefresher::noteIds(ElementReader& reader) {
    m_context.stored.mayRepeatIds = true;
    for (const NamedId& item : reader.takeIdsMet())
        noteUsedId(m_context, item.id);
}

} // namespace tessarine::level
