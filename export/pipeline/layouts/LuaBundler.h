#pragma once

#include "common/files/Result.h"
#include "project/model/NameDictionary.h"

#include <QByteArray>

namespace tessarine::exporting {

/// Joins Lua files into one text without comment lines, in which ID("name") has become that object's id.
/// It works on bytes, so a script keeps whatever encoding it has.
class LuaBundler {
public:
    LuaBundler(const level::NameDictionary& names, Prompts& prompts) : m_names(names), m_prompts(prompts) {}

    /// A script with a reference that cannot be resolved is left out as a whole.
    void appendLuaScript(const QByteArray& script);
    [[nodiscard]] const QByteArray& bundle() const { return m_bundle; }

private:
    bool resolveReferences(QByteArray& line) const;

    const level::NameDictionary& m_names;
    Prompts& m_prompts;
    QByteArray m_bundle;
};

/// Writes "scripts.lua" into `targetFolder`: the shipped library, then the files of the project's "script" folder.
/// A project without that folder gets none. The reason of a failure is the message for the user.
Status exportLuaScripts(const level::Layout& layout, const QString& projectFolder, const QString& targetFolder,
                        Prompts& prompts);

} // namespace tessarine::exporting
