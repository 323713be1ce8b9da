/*
 * Keeps the tasks of one kind as top-level blocks of the shared data and derives the folder tree
 * from a value in each task. A task's index can shift with an insertion or a move, so a caller
 * goes on with the index it is given back. Pasted pairs are parsed and checked before they go in,
 * while merged blocks are filtered by id.
 */
#include "levelcomposer/editors/core/TaskList.h"

#include "project/model/ValueCodec.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>

namespace tessarine::level {
namespace {

const QString kIdKey = QStringLiteral("id");

/// Whether a project file can hold it as a tag or an attribute.
bool isStorableName(const QString& name) {
    // "task_1" passes; "1task" and an empty name do not, since the first character must be a
    // letter or an underscore.
    static const QRegularExpression pattern(QRegularExpression::anchoredPattern(R"([\p{L}_][\p{L}0-9_.\-]*)"));
    return pattern.match(name).hasMatch();
}

/// False also for a block among whose values a marker has lost its partner.
bool isSound(const SpecialBlock& block, const PropertyDefList& definitions) {
    // Markers that found their partner have become child blocks, so one that is still among the
    // pairs stands alone.
    const auto isValue = [&](const Property& pair) {
        const PropertyDef* def = definitions.find(pair.id);
        const bool isMarker = def ? def->code == PropertyTypeCode::Add : pair == Property{block.kind, kBlockBegin};
        return isStorableName(pair.id) && !isMarker;
    };
    const auto isSoundChild = [&](const SpecialBlock& child) {
        const PropertyDef* def = definitions.find(child.kind);
        return isSound(child, (def ? *def : undefinedDef()).children);
    };
    return isStorableName(block.kind) && std::ranges::all_of(block.pairs, isValue) &&
           std::ranges::all_of(block.children, isSoundChild);
}

// A task without the pair gets one only for a named folder, so a root task gains no empty pair.
void file(SpecialBlock& task, const QString& folder) {
    if (!task.pairs.setValue(kTaskFolderKey, folder) && !folder.isEmpty())
        task.pairs.append({kTaskFolderKey, folder});
}

} // namespace

// Tasks filed in A, none, B, A give the branches A with 0 and 3, one with 1 alone, and B with 2.
std::vector<TaskList::Branch> TaskList::branches() const {
    std::vector<Branch> all;
    QHash<QString, std::size_t> folderRows;
    int index = 0;
    for (const SpecialBlock* task : tasks()) {
        const QString folder = task->pairs.value(kTaskFolderKey);
        // Each task without a folder opens a branch of its own. Its insert replaces the row held
        // for the empty name, so the lookup below finds the new branch.
        if (folder.isEmpty() || !folderRows.contains(folder)) {
            folderRows.insert(folder, all.size());
            all.push_back({folder});
        }
        all[folderRows[folder]].tasks.push_back(index++);
    }
    return all;
}

int TaskList::add(const QString& folder) {
    SpecialBlock task = m_data.createBlock({}, m_kind);
    file(task, folder);
    return m_data.insert({}, std::move(task))->first().index;
}

int TaskList::move(int task, int next, const QString& folder) {
    const SpecialBlock* moved = m_data.block(address(task));
    if (!moved)
        return task;
    const SpecialBlock* nextBlock = m_data.block(address(next));
    // Taken before the edit, because `moved` may point at another task once the blocks have been
    // rotated.
    const qint64 key = moved->key.number();
    m_data.editBlocks([&](SpecialData::Blocks& blocks) {
        const auto from = blocks.begin() + (moved - blocks.data());
        const auto to = nextBlock ? blocks.begin() + (nextBlock - blocks.data()) : blocks.end();
        // Must come before the rotation, after which `from` may refer to another task.
        file(*from, folder);
        // With A B C D, moving D before B rotates B to D and gives A D B C; moving A before C
        // rotates A and B and gives B A C D.
        if (to <= from)
            std::rotate(to, from, from + 1);
        else
            std::rotate(from, from + 1, to);
    });
    return m_data.addressOf(key).first().index;
}

QByteArray TaskList::copy(int task) const {
    const SpecialBlock* block = m_data.block(address(task));
    return block ? serializeProperties(block->toPairs()) : QByteArray();
}

bool TaskList::paste(int task, const PropertyList& pairs) {
    SpecialData::Blocks blocks = SpecialBlock::fromPairs(pairs, m_data.definitions());
    // Writing the block out again must give the very same pairs, so input that the parser dropped
    // or changed is refused.
    const bool isOneTask = blocks.size() == 1 && blocks.front().kind == m_kind && blocks.front().toPairs() == pairs;
    return isOneTask && isSound(blocks.front(), m_data.definition(address(task)).children) &&
           m_data.insert({}, std::move(blocks.front()), task + 1);
}

QStringList TaskList::merge(SpecialData::Blocks imported, const QString& folder) {
    QSet<QString> known;
    for (const SpecialBlock* task : tasks())
        known.insert(task->pairs.value(kIdKey));
    // An empty id and `kNoId` stand for no id, so several tasks may share them. A task that lacks
    // the pair altogether is still left out below.
    known.remove({});
    known.remove(QString::number(kNoId));
    QStringList leftOut;
    std::erase_if(imported, [&](const SpecialBlock& task) {
        const QString id = task.pairs.value(kIdKey);
        const bool isTaken = !task.pairs.containsProperty(kIdKey) || known.contains(id);
        if (isTaken)
            leftOut << QString("%1 (id=%2)").arg(task.pairs.value(kEditorNameKey), id);
        return isTaken;
    });
    if (imported.empty())
        return leftOut;
    m_data.editBlocks([&](SpecialData::Blocks& blocks) {
        for (SpecialBlock& task : imported) {
            // Without a target folder, each task keeps the one it came with.
            if (!folder.isEmpty())
                file(task, folder);
            blocks.push_back(std::move(task));
        }
    });
    return leftOut;
}

} // namespace tessarine::level
