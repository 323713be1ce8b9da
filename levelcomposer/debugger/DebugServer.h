#pragma once

#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlElement.h"

#include <QJsonObject>
#include <QObject>

namespace tessarine::level {

/// A place where a running game stops.
struct Breakpoint {
    int objectId = -1;
    /// Empty or "*" for every state.
    QString state;
    QString param;
};

struct ViewerLogEntry {
    int level = 0;
    QString channel;
    QString function;
    /// Date, time, two more words, and then the message.
    QString text;
};

/// LevelComposer's end of the conversation with a Viewer that runs under the debugger. The editor link carries it.
class DebugServer : public QObject {
    Q_OBJECT

public:
    explicit DebugServer(Prompts& prompts, QObject* parent = nullptr) : QObject(parent), m_prompts(prompts) {}

    /// Takes the "params" of a debugger message from the Viewer.
    void handleMessage(const QJsonObject& object);

    void sendEnableBreakpoint(bool enable, const Breakpoint& breakpoint);
    /// For a Viewer that has just connected. The hub keeps one message for it, so they go together.
    void sendBreakpoints(const QList<Breakpoint>& breakpoints);
    void sendContinueDebugging();
    void requestObjectData(int objectId);
    void highlightObject(int objectId);
    /// Announces the debugger panel.
    void sendEmptyObject();

signals:
    /// The "params" of a debugger message for the Viewer.
    void messageForViewer(const QJsonObject& object);

    void appendToLog(const QString& text);
    void notifyBreakpointHit(int id, const QString& state);
    void notifyContinueExecution();
    /// A Viewer has connected and knows no breakpoint yet.
    void viewerReady();
    /// The element lives only during the call.
    void statemachineReceived(const tessarine::XmlElement& element, const QVariantMap& actualValues,
                              const QString& timestamp);
    void logMessageReceived(const tessarine::level::ViewerLogEntry& entry);

private:
    void handleStop(const QJsonObject& stop);
    void handleDump(const QJsonObject& dump);
    void sendMessage(const QJsonObject& object);

    Prompts& m_prompts;
};

} // namespace tessarine::level
