#pragma once

#include "project/model/special/SpecialData.h"

namespace tessarine::level {

inline const QString kTaskKind = QStringLiteral("task");
/// Holds the id of the text that names a task's folder; empty for a task at the root.
inline const QString kTaskFolderKey = QStringLiteral("folder");
inline constexpr char kTaskMimeType[] = "levelcomposer/taskorganizertask";

/// The tasks of one kind in a task organizer. A task is named by its index, and a folder exists while a task names it.
class TaskList {
public:
    /// A child of the root: a folder with its tasks, or one task without a folder.
    struct Branch {
        QString folder;
        std::vector<int> tasks;
        bool operator==(const Branch&) const = default;
    };

    TaskList(SpecialData& data, QString kind) : m_data(data), m_kind(std::move(kind)) {}

    [[nodiscard]] SpecialAddress address(int task) const { return {{m_kind, task}}; }
    [[nodiscard]] std::vector<const SpecialBlock*> tasks() const { return m_data.children({}, m_kind); }
    /// A folder stands where its first task does.
    [[nodiscard]] std::vector<Branch> branches() const;

    /// Appends a task. Gives its index.
    int add(const QString& folder);
    /// Files the task in the folder and puts it before the task `next`, or last when there is none such. Gives its
    /// index.
    int move(int task, int next, const QString& folder);

    /// The form that the clipboard holds.
    [[nodiscard]] QByteArray copy(int task) const;
    /// Inserts the copied task behind `task`. False unless the pairs are one whole task of this kind.
    bool paste(int task, const PropertyList& pairs);

    /// Appends those of the tasks whose id no task has yet, filed in `folder` unless that is empty. Gives the names of
    /// the others.
    QStringList merge(SpecialData::Blocks imported, const QString& folder);

private:
    SpecialData& m_data;
    QString m_kind;
};

} // namespace tessarine::level
