#pragma once

#include <QStringList>

namespace tessarine::texts {

/// `TextComposer [file [hub port [save at once [id=N]]]]`
struct CommandLine {
    QString file;
    int hubPort = -1;
    bool saveAtOnce = false;
    /// Negative for none.
    int recordId = -1;

    [[nodiscard]] static CommandLine parse(const QStringList& arguments) {
        bool isNumber = false;
        const int id = arguments.value(3).mid(QString("id=").size()).toInt(&isNumber);
        return {arguments.value(0), arguments.value(1, "-1").toInt(), arguments.value(2).toInt() > 0,
                isNumber ? id : -1};
    }
};

} // namespace tessarine::texts
