/*
 * Builds the XML of game objects as text in which "$name" stands for an id, and turns the names
 * into numbers at the end. The helpers return strings that callers join and nest, and withIds has
 * to run over the result, because names stay in it until then. One id table serves the whole
 * writer, so a name used on two screens gets the same number. Pictures go to the project at once,
 * and the positions of buttons and tables are noted for placeOf.
 */
#include "tests/journeys/economy/SceneWriter.h"

#include <QRegularExpression>

namespace tessarine::test {
namespace {

constexpr QSize kButton{84, 28};
constexpr int kFirstObjectId = 100;

QString at(QPoint place) {
    return QString(R"( x="%1" y="%2" )").arg(place.x()).arg(place.y());
}

} // namespace

// Members are initialised in the order of the class, so m_nextImage is already 1 and the three
// shared pictures take the numbers 1, 2 and 3.
SceneWriter::SceneWriter(GameProject& project)
    : m_project(project), m_panel(addImage(GameProject::box({600, 400}, kPanelColour))),
      m_pressed(addImage(GameProject::box(kButton, kPressedColour))),
      m_disabled(addImage(GameProject::box(kButton, Qt::gray))) {}

QString SceneWriter::withIds(QString text) {
    static const QRegularExpression kName(R"(\$([\w.]+))");
    // The search resumes where the number was put in. Digits hold no "$", so each pass moves on
    // and the loop ends.
    for (auto match = kName.match(text); match.hasMatch(); match = kName.match(text, match.capturedStart())) {
        // The table starts with "options", so its size is 1 and the first new name gets 100 + 1 =
        // 101.
        if (!m_ids.contains(match.captured(1)))
            m_ids.insert(match.captured(1), kFirstObjectId + m_ids.size());
        text.replace(match.capturedStart(), match.capturedLength(), QString::number(m_ids[match.captured(1)]));
    }
    return text;
}

QString SceneWriter::addImage(const QImage& picture) {
    m_project.addImage(m_nextImage, picture);
    return QString::number(m_nextImage++);
}

void SceneWriter::addRow(int id, const QStringList& parts, const QColor& colour) {
    m_project.addText(id, parts, {addImage(GameProject::disc(40, colour, parts.first().left(2))).toInt()}, {1});
}

QString SceneWriter::links(const QString& names) {
    QString attributes;
    // simplified() folds line breaks and runs of spaces, so a list may span lines. It needs at
    // least one name, as splitting an empty string still yields one entry.
    for (const QString& name : names.simplified().split(' '))
        attributes += QString(R"( %1="$%1" )").arg(name);
    return attributes;
}

QString SceneWriter::act(const QString& object, const QString& state, std::optional<int> param) {
    // Tests for presence and not for value, so a param of 0 is written too, ahead of the state
    // change.
    return (param ? QString(R"(<chg obj="$%1" par="param" val="%2"/>)").arg(object).arg(*param) : QString()) +
           QString(R"(<nst obj="$%1" st="%2"/>)").arg(object, state);
}

QString SceneWriter::set(const QString& object, const QString& state) {
    return QString(R"(<set obj="$%1" st="%2"/>)").arg(object, state);
}

QString SceneWriter::object(const QString& type, const QString& name, const QString& attributes,
                            const QString& inside) {
    return QString(R"(<obj type="%1" id="$%2" nm="%2" )").arg(type, name) + attributes + '>' + inside + "</obj>\n";
}

QString SceneWriter::button(const QString& name, const QString& label, QPoint place, const QString& actions,
                            const QString& attributes) {
    m_places[name] = place;
    const QString image = addImage(GameProject::box(kButton, kButtonColour, label));
    return object("button", name,
                  at(place) +
                      QString(R"(state="up" res="%1" rov="%1" rdn="%2" dis="%3" )").arg(image, m_pressed, m_disabled) +
                      attributes,
                  actions);
}

QString SceneWriter::counter(const QString& name, const QString& label, QPoint place) {
    // The label "Level" is 13 * 5 + 12 = 77 wide, so it starts 77 to the left of the number.
    return (label.isEmpty()
                ? QString()
                : text(name + ".label", place - QPoint(13 * label.size() + 12, 0), label, 13 * label.size() + 12)) +
           object("counter", name,
                  at(place + QPoint(0, 2)) + R"(fn="0" fc="ff107030" left="1" game="shown" level=")" +
                      QString(name).remove('.') + '"');
}

QString SceneWriter::text(const QString& name, QPoint place, const QString& literal, int width) {
    return object(
        "text", name,
        at(place - QPoint(0, 12)) +
            QString(R"(w="%1" h="24" fn="0" ha="l" fc1="ff806040" passClk="1" txt="%2")").arg(width).arg(literal));
}

QString SceneWriter::icon(const QString& name, QPoint place, const QString& attributes) {
    return object("image", name, at(place) + R"(passClk="1" )" + attributes);
}

QString SceneWriter::table(const QString& name, QRect area, QSize cells, const QString& inside) {
    // An area of {10, 80, 80, 420} with 1 by 7 cells has cells of 80 by 60, which gives {50, 110}.
    // Neither count in cells may be zero.
    m_places[name] = area.topLeft() + QPoint(area.width() / cells.width(), area.height() / cells.height()) / 2;
    return object(
        "table", name,
        at(area.topLeft()) +
            QString(
                R"(w="%1" h="%2" cols="%3" cShw="%3" rows="%4" rShw="%4" bystr="1" dx="0" dy="0" fn="0" fc1="ff806040")")
                .arg(area.width())
                .arg(area.height())
                .arg(cells.width())
                .arg(cells.height()),
        inside);
}

QString SceneWriter::window(const QString& name, const QString& states, const QString& inside, const QString& onClose) {
    QString script;
    // "hide" is put first and is the one state with vis="0". States must be separated by single
    // spaces here.
    for (const QString& state : ("hide " + states).split(' ')) {
        script += QString(R"(<st id="%1"><init vis="%2"/><set obj="$options" par="state.%3" val="%1"/></st>)")
                      .arg(state, state == "hide" ? "0" : "1", name);
    }
    return object("machine", name, {},
                  script + object("image", name + ".panel", at({430, 300}) + "res=\"" + m_panel + '"') + inside +
                      button(name + ".close", "Close", {675, 125}, act(name, "hide") + onClose));
}

} // namespace tessarine::test
