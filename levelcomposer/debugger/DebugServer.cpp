/*
 * Translates between JSON messages of the Viewer and Qt signals and calls of the editor. Incoming
 * messages enter through handleMessage, which passes stops and object dumps to their handlers and
 * log entries on directly. Outgoing ones are built by the send and request methods and all leave
 * through sendMessage, which also writes them to the log. The class keeps no breakpoints and no
 * connection state, so callers must supply these.
 */
#include "levelcomposer/debugger/DebugServer.h"

#include "common/formats/xml/XmlText.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>

namespace tessarine::level {

namespace {

// Sent as "act". An entry without "act" sets a breakpoint.
enum BreakpointAction { Continue = 1, Clear = 2 };

/// The engine allows names that begin with a digit, and older games write values unescaped. XML allows neither.
QString toWellFormedXml(const QString& engineText) {
    // Matched only at the position of an ampersand, to tell an entity that is already escaped from
    // a bare one, so "&lt;" is not escaped twice.
    static const QRegularExpression entity("&(?:lt|gt|amp|quot|apos|#[0-9]+|#x[0-9A-Fa-f]+);");
    QString xml;
    bool inTag = false;
    bool inValue = false;
    // One pass tracks whether it is inside a tag and inside a quoted value. For example, <a
    // 1x="p<q & r"> becomes <a _1x="p&lt;q &amp; r">: the digit follows a space in the tag, and
    // the other two characters are escaped.
    for (int index = 0; index < engineText.size(); ++index) {
        const QChar c = engineText[index];
        const bool isBare =
            c == '&' &&
            !entity.match(engineText, index, QRegularExpression::NormalMatch, QRegularExpression::AnchoredMatchOption)
                 .hasMatch();
        if (isBare || (inValue && (c == '<' || c == '>'))) {
            xml += QString(c).toHtmlEscaped();
            continue;
        }
        // A name begins after a space, "<" or "/", so a closing tag gets the same underscore as
        // its opening one. Reading the last character is allowed because inTag means that a "<"
        // has been written.
        const bool beginsName = inTag && !inValue && (xml.back().isSpace() || xml.back() == '<' || xml.back() == '/');
        if (beginsName && c.isDigit())
            xml += '_';
        xml += c;
        // Quotes count only inside a tag; one in plain text must not open a value.
        if (inTag && c == '"')
            inValue = !inValue;
        else if (!inValue && (c == '<' || c == '>'))
            inTag = c == '<';
    }
    return xml;
}

QJsonObject entryOf(const Breakpoint& breakpoint) {
    // Object 7 with no state and no parameter gives "id" 7 and "st" "*", without "par".
    QJsonObject entry{{"id", breakpoint.objectId}, {"st", breakpoint.state.isEmpty() ? "*" : breakpoint.state}};
    if (!breakpoint.param.isEmpty())
        entry.insert("par", breakpoint.param);
    return entry;
}

} // namespace

void DebugServer::handleMessage(const QJsonObject& object) {
    // Called after the handler, so the text of a dump stands in the log above this line.
    const auto noteArrival = [this] {
        emit appendToLog("viewer said:");
        emit appendToLog({});
    };
    // The keys are tested one by one, not as alternatives, so a message may carry several. Without
    // "log" the loop below simply has nothing to run over.
    if (object.contains("ready"))
        emit viewerReady();
    if (object.contains("bp")) {
        handleStop(object["bp"].toObject());
        noteArrival();
    }
    if (object.contains("object")) {
        handleDump(object["object"].toObject());
        noteArrival();
    }
    for (const QJsonValue entry : object["log"].toArray())
        emit logMessageReceived(
            {entry["level"].toInt(), entry["channel"].toString(), entry["funct"].toString(), entry["str"].toString()});
}

void DebugServer::handleStop(const QJsonObject& stop) {
    // A missing "cont" reads as 0 and therefore counts as a stop.
    if (stop["cont"].toDouble() != 0)
        emit notifyContinueExecution();
    else
        emit notifyBreakpointHit(stop["id"].toInt(), stop["st"].toString());
}

void DebugServer::handleDump(const QJsonObject& dump) {
    const QString text = toWellFormedXml(dump["data"].toString());
    // Logged before parsing, so the text that the error's line and column refer to can be looked
    // up even when it is rejected.
    emit appendToLog("prepared GData:");
    emit appendToLog(text);

    XmlError error;
    const std::unique_ptr<XmlElement> root = parseXml(text.toUtf8(), &error);
    if (!root) {
        const QString place = QString("\nLine: %1, Column: %2").arg(error.line).arg(error.column);
        return m_prompts.warn("Error", "Debugger received corrupt GData\n" + error.message + place);
    }
    // The rest of the dump travels as plain values, "time" included. The large text is taken out,
    // as it is already there as the parsed element.
    QVariantMap values = dump.toVariantMap();
    values.remove("data");
    emit statemachineReceived(*root, values, dump["time"].toString());
}

void DebugServer::sendEnableBreakpoint(bool enable, const Breakpoint& breakpoint) {
    // Disabling sends the same id, state and parameter as enabling did, with "act" added.
    QJsonObject entry = entryOf(breakpoint);
    if (!enable)
        entry.insert("act", Clear);
    sendMessage({{"bp", QJsonArray{entry}}});
}

void DebugServer::sendBreakpoints(const QList<Breakpoint>& breakpoints) {
    QJsonArray entries;
    for (const Breakpoint& breakpoint : breakpoints)
        entries.append(entryOf(breakpoint));
    sendMessage({{"bp", entries}});
}

void DebugServer::sendContinueDebugging() {
    // Names no object, as it applies to the stopped game.
    sendMessage({{"bp", QJsonArray{QJsonObject{{"act", Continue}}}}});
}

void DebugServer::requestObjectData(int objectId) {
    sendMessage({{"object", QJsonObject{{"id", objectId}}}});
}

void DebugServer::highlightObject(int objectId) {
    // Uses the same key as a data request; "hl" is what sets it apart.
    sendMessage({{"object", QJsonObject{{"id", objectId}, {"hl", 1}}}});
}

void DebugServer::sendEmptyObject() {
    sendMessage({});
}

void DebugServer::sendMessage(const QJsonObject& object) {
    emit messageForViewer(object);
    emit appendToLog("Message sent:");
    emit appendToLog(QJsonDocument(object).toJson());
}

} // namespace tessarine::level
