#pragma once

#include <QString>

#include <optional>

namespace tessarine {

/// Tells, for as long as its process lives, that a program works on a project, or that a hub serves a port. A hub knows
/// its connections only, so one that has just started learns from these signs who is on the way back to it.
class SignOfLife {
public:
    /// `place` is the project's folder, or the port.
    SignOfLife(const QString& peerId, const QString& place);
    ~SignOfLife();
    SignOfLife(const SignOfLife&) = delete;
    SignOfLife& operator=(const SignOfLife&) = delete;

    /// The process that gives this sign.
    [[nodiscard]] static std::optional<qint64> processWith(const QString& peerId, const QString& place);
    /// Removes the signs of processes that were killed; false when there are none.
    static bool removeAbandoned(const QString& peerId, const QString& place);

private:
    QString m_file;
};

} // namespace tessarine
