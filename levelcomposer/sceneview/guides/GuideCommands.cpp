/*
 * Fills the menus that tie scene objects to guides, and carries out their commands: laying guides
 * along an object's lines, moving objects onto guides, and changing the guides themselves.
 * ObjectLines reduces an object to whole screen positions, and adding, removing, snapping and
 * highlighting all measure with it. Every move ends in shift(), which turns a screen offset into
 * the parent's coordinates. Commands that change guides announce it through overlayChanged.
 */
#include "levelcomposer/sceneview/guides/GuideCommands.h"

#include "common/ui/Icons.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QInputDialog>
#include <QMenu>
#include <QPainter>

namespace tessarine::level {

namespace {

using Line = GuideCommands::Line;
using Side = GuidesContainer::Side;

constexpr bool kVertical = true;
constexpr bool kHorizontal = false;
constexpr int kFarthestGuide = 1'000'000;

/// The x of an object's vertical lines on the screen, or the y of its horizontal ones. As precise as the properties, so
/// that a scale like 0.1 does not leave an edge a hair below its whole number.
struct ObjectLines {
    float pivot;
    float start;
    float length;

    // The mapped rectangle is the upright box around the object, so for a rotated object the start
    // and end lines touch its outermost corners rather than follow its sides. The pivot is where
    // the object's own (0, 0) lands.
    ObjectLines(const SceneObject& object, bool vertical) {
        const QTransform toScreen = matrixOf(&object);
        const QRectF shown = toScreen.mapRect(objectRect(object));
        pivot = static_cast<float>(vertical ? toScreen.dx() : toScreen.dy());
        start = static_cast<float>(vertical ? shown.x() : shown.y());
        length = static_cast<float>(vertical ? shown.width() : shown.height());
    }

    [[nodiscard]] int at(Line line) const {
        if (line == Line::Pivot)
            return truncateToInt(pivot);
        // The sum is formed before truncation: with start 10.6 and length 20.6 the end is 31,
        // whereas farEdge() truncates both parts first and gives 30.
        return truncateToInt(line == Line::Start ? start : start + (line == Line::Centre ? length / 2 : length));
    }
    /// The far edge as the guides all around an object have it: a whole size away from the near one.
    [[nodiscard]] int farEdge() const { return at(Line::Start) + truncateToInt(length); }
};

} // namespace

/// An entry of a snap menu; one without a name is a separator.
struct GuideCommands::Snap {
    const char* name = nullptr;
    QString text;
    const char* icon = nullptr;
    bool vertical = false;
    Line line = Line::Pivot;
    Side side = Side::Either;

    // The pivot line is matched with pivot guides only, and the other three lines with geometry
    // guides only.
    [[nodiscard]] GuideType type() const { return line == Line::Pivot ? GuideType::Pivot : GuideType::Geometry; }
};

GuideCommands::GuideCommands(SceneViewState& state) : m_state(state) {}

void GuideCommands::fillObjectMenu(QMenu& menu) {
    fillAddMenu(*menu.addMenu(icon("guides-add"), tr("Добавить направляющие")));
    fillSnapMenu(*menu.addMenu(icon("snap-pivot-top"), tr("Переместить к пивотной направляющей")),
                 {
                     {"actionSnapToPGuide2", tr("Привязать к левой пивотной направляющей"), "snap-pivot-left",
                      kVertical, Line::Pivot, Side::Before},
                     {"actionSnapToPGuide4", tr("Привязать к правой пивотной направляющей"), "snap-pivot-right",
                      kVertical, Line::Pivot, Side::After},
                     {},
                     {"actionSnapToPGuide1", tr("Привязать к верхней пивотной направляющей"), "snap-pivot-top",
                      kHorizontal, Line::Pivot, Side::Before},
                     {"actionSnapToPGuide3", tr("Привязать к нижней пивотной направляющей"), "snap-pivot-bottom",
                      kHorizontal, Line::Pivot, Side::After},
                 });
    fillSnapMenu(*menu.addMenu(icon("snap-top"), tr("Переместить к геометрической направляющей")),
                 {
                     {"actionSnapToGGuide6", tr("Привязать к центром к ближайшей вертикальной направляющей"),
                      "snap-center-vertical", kVertical, Line::Centre, Side::Either},
                     {"actionSnapToGGuide2", tr("Привязать к левой геометрический направляющей"), "snap-left",
                      kVertical, Line::Start, Side::Before},
                     {"actionSnapToGGuide4", tr("Привязать к правой геометрический направляющей"), "snap-right",
                      kVertical, Line::End, Side::After},
                     {},
                     {"actionSnapToGGuide5", tr("Привязать к центром к ближайшей горизонтальной направляющей"),
                      "snap-center-horizontal", kHorizontal, Line::Centre, Side::Either},
                     {"actionSnapToGGuide1", tr("Привязать к верхней геометрический направляющей"), "snap-top",
                      kHorizontal, Line::Start, Side::Before},
                     {"actionSnapToGGuide3", tr("Привязать к нижней геометрический направляющей"), "snap-bottom",
                      kHorizontal, Line::End, Side::After},
                 });
}

void GuideCommands::fillAddMenu(QMenu& menu) {
    // The lambda keeps its own copy of `lines`, since the action is triggered after the list
    // passed in here is gone.
    const auto add = [&](const char* name, const char* picture, const QString& text,
                         const QList<std::pair<bool, Line>>& lines) {
        menu.addAction(icon(picture), text, this, [this, lines] { addGuides(lines); })->setObjectName(name);
    };
    add("actionGuides1", "guides-pivot", tr("Направляющие к пивоту"),
        {{kVertical, Line::Pivot}, {kHorizontal, Line::Pivot}});
    add("actionGuides0", "guides-center", tr("Направляющие к геометрическому центру"),
        {{kVertical, Line::Centre}, {kHorizontal, Line::Centre}});
    add("actionGuides2", "guides-sides", tr("Направляющие к сторонам"),
        {{kHorizontal, Line::Start}, {kVertical, Line::Start}, {kHorizontal, Line::End}, {kVertical, Line::End}});
    menu.addSeparator();
    add("actionGuides4", "guide-left", tr("Направляющая к левой стороне"), {{kVertical, Line::Start}});
    add("actionGuides6", "guide-right", tr("Направляющая к правой стороне"), {{kVertical, Line::End}});
    menu.addSeparator();
    add("actionGuides3", "guide-top", tr("Направляющая к верхней стороне"), {{kHorizontal, Line::Start}});
    add("actionGuides5", "guide-bottom", tr("Направляющая к нижней стороне"), {{kHorizontal, Line::End}});
    menu.addSeparator();
    menu.addAction(icon("guides-delete"), tr("Удалять направляющие вокруг объекта"), this,
                   &GuideCommands::deleteObjectGuides)
        ->setObjectName("actionDeleteObjectGuides");
}

// Whether an entry is enabled is settled once, while the menu is filled. The submenu itself is
// disabled when none of its entries can be used.
void GuideCommands::fillSnapMenu(QMenu& menu, const QList<Snap>& snaps) {
    bool any = false;
    for (const Snap& entry : snaps) {
        if (!entry.name) {
            menu.addSeparator();
            continue;
        }
        // The entry is captured by value because the list it comes from does not outlive the
        // filling of the menu.
        QAction* action = menu.addAction(icon(entry.icon), entry.text, this, [this, entry] { snap(entry); });
        action->setObjectName(entry.name);
        action->setEnabled(m_state.mayChange(m_state.selected()) &&
                           m_state.guides()->hasGuide(entry.type(), entry.vertical));
        any = any || action->isEnabled();
    }
    menu.setEnabled(any);
}

void GuideCommands::addGuides(const QList<std::pair<bool, Line>>& lines) {
    const SceneObject* object = m_state.selected();
    if (!object)
        return;
    for (const auto& [vertical, line] : lines) {
        // Only the entry for all four sides combines several lines with End. It uses farEdge(),
        // the same position deleteObjectGuides() looks for, while the entry for a single right or
        // bottom side uses the true end. The two can differ by one, as 30 and 31 do in the example
        // at ObjectLines::at().
        const bool allAround = lines.size() > 1 && line == Line::End;
        const ObjectLines shown(*object, vertical);
        m_state.guides()->addGuide(vertical, allAround ? shown.farEdge() : shown.at(line),
                                   line == Line::Pivot ? GuideType::Pivot : GuideType::Geometry);
    }
    emit m_state.overlayChanged();
}

// Looks for guides on the near edge, far edge and pivot in both directions; the centre lines are
// not searched for. Each guide is looked up right before its removal, so no index is carried over
// a removal that could shift it.
void GuideCommands::deleteObjectGuides() {
    const SceneObject* object = m_state.selected();
    if (!object)
        return;
    GuidesContainer& guides = *m_state.guides();
    for (const bool vertical : {kHorizontal, kVertical}) {
        const ObjectLines shown(*object, vertical);
        for (const int position : {shown.at(Line::Start), shown.farEdge(), shown.at(Line::Pivot)})
            guides.removeGuide(guides.findGuide(vertical, position, 1));
    }
    emit m_state.overlayChanged();
}

// Checks the right to change the object again, because the selection may differ from the one the
// menu was filled for. If no guide of the right type lies on the wanted side, the offset is empty
// and the object stays put.
void GuideCommands::snap(const Snap& snap) {
    SceneObject* object = m_state.selected();
    if (!m_state.mayChange(object))
        return;
    const int position = ObjectLines(*object, snap.vertical).at(snap.line);
    if (const auto offset = m_state.guides()->offsetToNearest(snap.type(), snap.vertical, position, snap.side))
        shift(*object, snap.vertical, *offset);
}

void GuideCommands::shift(SceneObject& object, bool vertical, int offset) {
    // The offset is measured along a screen axis, but an object's position is relative to its
    // parent. Under a rotated or scaled parent the same way has other components, so it is
    // converted before being added.
    const QPointF way = wayInParent(object, vertical ? QPointF(offset, 0) : QPointF(0, offset));
    ModelEdit::asOneStep(object.context(),
                         [&] { m_state.modifier.moveTo(object, QPointF(object.getX(), object.getY()) + way); });
}

void GuideCommands::deleteAllGuides() {
    if (GuidesContainer* guides = m_state.guides())
        guides->clear();
    emit m_state.overlayChanged();
}

// `index` must be valid when the menu is filled. `guide` is a copy from that moment: labels, icons
// and the values that the toggles set all come from it.
void GuideCommands::fillGuideMenu(QMenu& menu, int index) {
    const Guide guide = m_state.guides()->at(index);
    const auto add = [&](const char* name, const char* picture, const QString& text, auto change) {
        QAction* action = menu.addAction(icon(picture), text, this, [this, index, change] {
            // The guides may have been replaced or removed between filling the menu and choosing
            // an entry, so the container is fetched and the index tested anew.
            if (GuidesContainer* guides = m_state.guides(); guides && guides->contains(index))
                change(*guides);
            emit m_state.overlayChanged();
        });
        action->setObjectName(name);
        return action;
    };

    add("actionSnapNearbyObjects", "snap-top", tr("Move the marked objects onto the guide"),
        [this, guide](GuidesContainer&) { snapNearbyObjects(guide); })
        ->setEnabled(guide.visible && std::ranges::any_of(movableObjects(), [&](const SceneObject* object) {
                         // An object beyond the radius and one already on the guide both count as
                         // 0 here, so the entry is enabled only if something would really move.
                         // With radius 5 and a guide at 100, an object whose nearest line is at 97
                         // enables it; one at 100 or 90 does not.
                         return offsetWithinRadius(*object, guide).value_or(0) != 0;
                     }));
    menu.addSeparator();
    add("actionPlaceGuide", "edit", tr("Position..."), [this, index, guide](GuidesContainer& guides) {
        // Cancelling returns the starting value, so the guide is then simply put back at the
        // position it had when the menu was filled.
        const int position = QInputDialog::getInt(&m_state.canvas, tr("Guide"), guide.vertical ? "x" : "y",
                                                  guide.position, -kFarthestGuide, kFarthestGuide);
        // The dialog runs its own event loop, during which the current guides can change; the
        // reference is used only if it still names the current container. Both coordinates carry
        // the position, so the guide's direction does not matter.
        if (m_state.guides() == &guides)
            guides.moveGuide(index, {position, position});
    });
    const bool isPivot = guide.type == GuideType::Pivot;
    // Text and icon show the type the guide will get, not the one it has.
    add("actionSwitchGuideType", isPivot ? "guides-center" : "guides-pivot",
        isPivot ? tr("Make it a geometry guide") : tr("Make it a pivot guide"),
        [=](GuidesContainer& guides) { guides.at(index).type = isPivot ? GuideType::Geometry : GuideType::Pivot; });
    add("actionHideGuide", "guides", guide.visible ? tr("Hide (its mark stays on the ruler)") : tr("Show"),
        [=](GuidesContainer& guides) { guides.at(index).visible = !guide.visible; });
    add("actionDeleteGuide", "guides-delete", tr("Delete"),
        [=](GuidesContainer& guides) { guides.removeGuide(index); });
}

// Collects the objects of all eligible scenes into one list, skipping scenes that are hidden in
// the game or may not be changed. It needs a current screen, which snapNearbyObjects() checks for
// before calling.
QVector<SceneObject*> GuideCommands::movableObjects() const {
    QVector<SceneObject*> objects;
    for (const Scene* scene : m_state.screen()->getScenes()) {
        // In a shared project the user holds the lock of one scene only.
        const bool held = !m_state.context.options.isMultiUser() || scene == m_state.context.document.currentScene();
        if (held && m_state.mayChange(scene) && !scene->isHiddenInGame())
            scene->collectChildren(objects, true);
    }
    return objects;
}

// The radius is inclusive: with 5, an offset of -5 is returned and 6 gives nothing. An object
// already on the guide yields 0, which is a value and not the empty result, so callers must choose
// between testing for presence and testing for a non-zero offset.
std::optional<int> GuideCommands::offsetWithinRadius(const SceneObject& object, const Guide& guide) const {
    const int offset = offsetTo(object, guide);
    return std::abs(offset) <= m_state.context.options.guidesSnapRadius ? std::optional(offset) : std::nullopt;
}

int GuideCommands::offsetTo(const SceneObject& object, const Guide& guide) {
    const ObjectLines shown(object, guide.vertical);
    // The 64-bit type keeps the subtraction below from overflowing. Since `nearest` starts at the
    // largest int and is replaced only by something no farther away, the cast back at the end
    // always fits.
    qint64 nearest = std::numeric_limits<int>::max();
    for (const Line line :
         guide.type == GuideType::Pivot ? QList{Line::Pivot} : QList{Line::Start, Line::Centre, Line::End}) {
        const qint64 offset = qint64{guide.position} - shown.at(line);
        // On a tie the later line wins. For a guide at 100 and an object from 90 to 130, the start
        // is 10 away and the centre -10, so the centre is chosen and the object moves by -10.
        if (std::abs(offset) <= std::abs(nearest))
            nearest = offset;
    }
    return static_cast<int>(nearest);
}

void GuideCommands::snapNearbyObjects(const Guide& guide) {
    if (!saveBeforeMoving() || !m_state.screen())
        return;
    // What is not marked keeps its place in what moves.
    QVector<SceneObject*> marked;
    // The selection is complete before anything moves, so an object that its parent carries into
    // the radius is not added, and one carried out of it is still aligned.
    std::ranges::copy_if(movableObjects(), std::back_inserter(marked),
                         [&](const SceneObject* object) { return offsetWithinRadius(*object, guide).has_value(); });
    // Parents come first, so a child is measured where its parent has taken it.
    ModelEdit::asOneStep(m_state.context.document.context(), [&] {
        // The offset is computed afresh for each object instead of being kept from the marking.
        // With a pivot guide at 100, a parent at 97 and its child at 99, the parent moves by 3,
        // which takes the child to 102, and the child then moves by -2.
        for (SceneObject* object : marked)
            shift(*object, guide.vertical, offsetTo(*object, guide));
    });
}

// Returns whether the move may go on. Declining to save still lets it go on; only cancelling stops
// it.
bool GuideCommands::saveBeforeMoving() {
    const PanelContext& context = m_state.context;
    if (!context.document.isModified())
        return true;
    // The autosave option decides only when the user is not to be asked; otherwise the answer
    // given replaces it.
    Answer answer = context.options.guidesAutosave ? Answer::Yes : Answer::No;
    if (context.options.guidesAskToSave) {
        answer =
            context.prompts().ask({Severity::Question, message(Message::Warning), message(Message::ProjectNotSaved),
                                   Answer::Yes | Answer::No | Answer::Cancel, Answer::Yes});
    }
    if (answer == Answer::Yes)
        context.host.saveProject();
    return answer != Answer::Cancel;
}

void GuideCommands::paintObjectsNearActiveGuide(QPainter& painter) {
    GuidesContainer& guides = *m_state.guides();
    if (!guides.contains(guides.activeGuide()))
        return;
    QPen pen(m_state.guideStyle().selectedObject, 2);
    // A cosmetic pen keeps its width of 2 pixels at any zoom of the view.
    pen.setCosmetic(true);
    painter.setPen(pen);
    painter.setBrush(Qt::NoBrush);
    for (const SceneObject* object : movableObjects()) {
        // Tests for presence, not for a non-zero offset, so objects already on the guide are
        // outlined too. The outline follows the object's rotation, although the distance is
        // measured from the upright box around it.
        if (offsetWithinRadius(*object, guides.at(guides.activeGuide())))
            painter.drawPolygon(matrixOf(object).map(QPolygonF(objectRect(*object))));
    }
}

} // namespace tessarine::level
