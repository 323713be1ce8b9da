#pragma once

#include "common/environment/Programs.h"
#include "common/environment/Prompts.h"

namespace tessarine::level {

/// Who works at this machine, as lock files and user info files name them. From "User.sets" in the system folder.
class UserManager {
public:
    UserManager() = default;
    UserManager(QString name, QString id) : m_userName(std::move(name)), m_userId(std::move(id)) {}

    /// The id gets the login name appended, so that people who share an installation are told apart.
    [[nodiscard]] static UserManager loadUserSets(const QString& systemFolder, Prompts& prompts,
                                                  const QString& buildSuffix = getAppNameSuffix());

    [[nodiscard]] bool isLoaded() const { return !m_userName.isEmpty(); }
    /// The content of this user's lock files.
    [[nodiscard]] QString getUserString() const { return m_userName + '=' + m_userId; }
    /// The file that tells others that this user has the project open.
    [[nodiscard]] QString getUserInfoFileName() const;

private:
    QString m_userName;
    QString m_userId;
};

} // namespace tessarine::level
