/*
 * Joins canvas, rulers, input, guides, building mode and renderer into one scene editor. Signals
 * of the canvas and the rulers go mostly to m_input, which works on the same m_state as the
 * actions, guide commands, building modes and drop target. Changes of model, selection or options
 * come back through refresh, which rebuilds the renderer, or refreshOverlay, which leaves it as it
 * is and only brings actions, rulers and canvas up to date. The canvas then asks paintScreen to
 * draw the scene and what lies over it.
 */
#include "levelcomposer/sceneview/SceneView.h"

#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/ScrollRenderArea.h"
#include "levelcomposer/sceneview/building/BuildingMode.h"
#include "levelcomposer/sceneview/guides/RulersWidget.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "levelcomposer/sceneview/painting/ScenePainter.h"

#include <QEvent>
#include <QGridLayout>
#include <QMenu>
#include <QPushButton>

namespace tessarine::level {

namespace {

constexpr double kRulerMarkReach = 6;

// Walks up the parents, so one hidden ancestor is enough to hide the object. The null above the
// topmost parent ends the walk with true.
bool isDrawn(const SceneObject* object) {
    return !object || (!object->isHiddenInGame() && isDrawn(object->parentObject()));
}

} // namespace

// Members are built in the order in which the class declares them. m_area has to come before
// m_state, which takes its canvas, and m_state before the helpers that are given a reference to
// it.
SceneView::SceneView(const PanelContext& context, ObjectEditorDialogs& editors, QWidget* parent)
    : QWidget(parent), m_area(new ScrollRenderArea(this)), m_topRuler(new RulersWidget(Qt::Horizontal, this)),
      m_leftRuler(new RulersWidget(Qt::Vertical, this)), m_rulerType(new QPushButton("S", this)), m_editors(editors),
      m_state(context, m_area->canvas()), m_input(m_state), m_actions(m_state), m_guideCommands(m_state),
      m_building(m_state, editors, this), m_dropTarget(m_state), m_renderer(context) {
    buildLayout();
    connectCanvas();
    connectRuler(*m_topRuler);
    connectRuler(*m_leftRuler);
    connectDocument();
    // Called by hand for the screen that is already current, as no signal announces it. The
    // connections and the layout are in place by then.
    screenChanged();
}

SceneView::~SceneView() {
    // The child widgets outlive the members that their signals would reach.
    for (QObject* child : findChildren<QObject*>())
        child->disconnect(this);
}

void SceneView::buildLayout() {
    m_topRuler->setObjectName("widget_roler_top");
    m_leftRuler->setObjectName("widget_roler_left");
    m_rulerType->setObjectName("button_rolerType");
    m_rulerType->setCheckable(true);
    m_rulerType->setFocusPolicy(Qt::NoFocus);
    m_rulerType->setFixedSize(RulersWidget::kThickness, RulersWidget::kThickness);
    QFont letter = m_rulerType->font();
    letter.setPixelSize(RulersWidget::kThickness * 2 / 3);
    m_rulerType->setFont(letter);
    m_rulerType->setToolTip(tr("Measure from the screen (S) or from the parent of the selected object (P)"));
    connect(m_rulerType, &QPushButton::toggled, this, [this](bool isParent) {
        m_rulerType->setText(isParent ? "P" : "S");
        updateRulers();
    });

    auto* grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setSpacing(0);
    grid->addWidget(m_rulerType, 0, 0);
    grid->addWidget(m_topRuler, 0, 1);
    grid->addWidget(m_leftRuler, 1, 0);
    grid->addWidget(m_area, 1, 1);
}

void SceneView::connectCanvas() {
    RenderWidget* canvas = &m_state.canvas;
    connect(m_area, &ScrollRenderArea::areaScrolledSignal, this, &SceneView::updateRulers);
    connect(canvas, &RenderWidget::paintRequested, this, &SceneView::paintScreen);
    connect(canvas, &RenderWidget::mousePressed, this, [this](QPoint position) { m_input.mousePress(position); });
    connect(canvas, &RenderWidget::mouseReleased, this, [this] {
        m_input.mouseRelease();
        // A double click opens the editor only on its release, and only if the pointer has not
        // moved, since it may have begun a drag. The exchange clears the flag in either case, so
        // that a later plain click opens nothing.
        const bool opens = std::exchange(m_doubleClicked, false) && !m_input.hasMoved();
        if (SceneObject* object = m_state.selected(); opens && object && object->type() == "machine")
            m_editors.openObjectEditor(*object);
    });
    connect(canvas, &RenderWidget::mouseMoved, this,
            [this, canvas](QPoint position, Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers) {
                m_input.mouseMove(position, buttons, modifiers);
                // Passed on in global coordinates, because canvas and rulers each have their own
                // origin and the rulers report their mouse moves the same way.
                showMousePos(canvas->mapToGlobal(position));
                emit statusMessage(m_input.describe(position));
            });
    // Somebody may also click an object and drag it at once.
    connect(canvas, &RenderWidget::mouseDoubleClicked, this, [this](QPoint position) {
        // Qt sends the second press as a double click instead of a press, so m_input would miss it
        // unless it is handed on here.
        m_doubleClicked = !isBuilding();
        if (m_doubleClicked)
            m_input.mousePress(position);
    });
    connect(canvas, &RenderWidget::arrowPressed, this,
            [this](QPoint step, Qt::KeyboardModifiers modifiers) { m_input.arrowPress(step, modifiers); });
    // Return and Escape go through the actions, so they do the same as the menu entries, and
    // nothing while the action is disabled.
    connect(canvas, &RenderWidget::confirmPressed, this,
            [this](bool accepted) { (accepted ? m_actions.editObjectApply : m_actions.editObjectCancel)->trigger(); });
    connect(canvas, &QWidget::customContextMenuRequested, this, [this, canvas](QPoint position) {
        QMenu menu;
        fillContextMenu(menu, position);
        execMenu(menu, canvas->mapToGlobal(position));
    });
}

void SceneView::connectRuler(RulersWidget& ruler) {
    // A guide pulled from a ruler is dragged by m_input like anything on the canvas. The ruler
    // keeps sending the pointer, which is mapped to the canvas and reported as a move with the
    // left button held; the drop counts as a release.
    connect(&ruler, &RulersWidget::onMouseMove, this, &SceneView::showMousePos);
    connect(&ruler, &RulersWidget::guidePulled, this, [this, &ruler](GuideType type) {
        if (m_state.context.options.drawGuides)
            m_input.pullGuide(!ruler.isHorizontal(), type);
    });
    connect(&ruler, &RulersWidget::guideDragged, this, [this](QPoint globalPosition) {
        m_input.mouseMove(m_state.canvas.mapFromGlobal(globalPosition), Qt::LeftButton, {});
    });
    connect(&ruler, &RulersWidget::guideDropped, this, [this] { m_input.mouseRelease(); });
    connect(&ruler, &QWidget::customContextMenuRequested, this,
            [this, &ruler](QPoint position) { showRulerMenu(ruler, position); });
}

void SceneView::connectDocument() {
    ProjectDocument* document = &m_state.context.document;
    // While m_input is changing the selection, model signals refresh only the overlay, which
    // spares a rebuild of the renderer.
    const auto modelChanged = [this] {
        if (m_input.isChangingSelection())
            refreshOverlay();
        else
            refresh();
    };
    connect(&document->context(), &ModelContext::repaintNeeded, this, modelChanged);
    connect(&document->context(), &ModelContext::itemChanged, this, modelChanged);
    connect(&document->context(), &ModelContext::scenesChanged, this, &SceneView::refresh);
    // The flag waits for the next screen that is shown, which screenChanged then fits into the
    // view as a whole.
    connect(document, &ProjectDocument::aboutToUnload, this, [this] { m_isNewProject = true; });
    connect(document, &ProjectDocument::currentScreenChanged, this, &SceneView::screenChanged);
    connect(document, &ProjectDocument::currentLayoutChanged, this, &SceneView::screenChanged);
    connect(&m_state.context.resources, &LoadedResources::changed, this, &SceneView::refresh);

    connect(&m_state, &SceneViewState::selectionChanged, this, &SceneView::refresh);
    connect(&m_state, &SceneViewState::overlayChanged, this, &SceneView::refreshOverlay);
    connect(&m_actions, &SceneViewActions::optionsChanged, this, &SceneView::refresh);
    connect(m_actions.zoom100, &QAction::triggered, this, &SceneView::resetZoom100);
    connect(m_actions.deleteAllGuides, &QAction::triggered, &m_guideCommands, &GuideCommands::deleteAllGuides);
    connect(&m_building, &BuildingModes::buildingChanged, this, &SceneView::buildingChanged);

    // One edit sends several signals, and measuring takes a walk over the screen.
    m_sizeTimer.setSingleShot(true);
    // Starting a running timer restarts it, so a burst of refreshes ends in a single measurement.
    connect(&m_sizeTimer, &QTimer::timeout, this, &SceneView::updateSceneSize);
}

void SceneView::screenChanged() {
    Screen* screen = m_state.screen();
    // Two signals lead here, and the same screen may be reported twice; this part runs only when
    // the pointer differs. A drag begun on the former screen is ended first. The scene is measured
    // at once, not by the timer, so that the canvas has its new size before m_area shows the
    // screen below.
    if (screen != std::exchange(m_shownScreen, screen)) {
        m_input.mouseRelease();
        m_state.context.resources.screenChanged();
        updateSceneSize();
    }
    // Between screens of one size the view stays as it is, which lets the user compare them.
    const QSizeF size = screen ? QSizeF(screen->getWidth(), screen->getHeight()) : m_shownSize;
    // Without a screen the size stays the former one, so the comparison below finds no change and
    // the view is left alone.
    const QSizeF formerSize = std::exchange(m_shownSize, size);
    // The order of the test matters: with no screen yet, the exchange is not reached and the flag
    // is kept for the first screen that comes.
    if (screen && std::exchange(m_isNewProject, false))
        m_area->showWholeScreen(size);
    else if (formerSize != size)
        m_area->showScreen(size);
    refresh();
}

// The full update. Building whose scene has gone is abandoned before refreshOverlay, so that the
// actions are not updated for a building that is about to end.
void SceneView::refresh() {
    m_renderer.rebuild();
    m_building.abandonIfSceneIsGone();
    for (QWidget* part : QWidgetList{m_topRuler, m_leftRuler, m_rulerType})
        part->setVisible(m_state.context.options.showRulers);
    refreshOverlay();
}

void SceneView::refreshOverlay() {
    m_actions.update();
    updateRulers();
    m_state.canvas.update();
    // The walk over the screen is put off while the selection is being changed; a refresh after
    // that starts the timer.
    if (!m_input.isChangingSelection())
        m_sizeTimer.start();
}

void SceneView::updateSceneSize() {
    if (m_state.screen())
        m_state.canvas.setSceneSize(sceneSize(*m_state.screen()));
}

// Returns the building frame when the building may not be discarded. Otherwise a building in
// progress is abandoned and the result is null, so calling this can end the building.
const SceneObject* SceneView::keptByBuilding() {
    if (!m_building.mayDiscard())
        return m_state.buildingFrame;
    if (isBuilding())
        m_state.building->abandon();
    return nullptr;
}

void SceneView::resetZoom100() {
    m_state.canvas.setZoom(1);
    m_area->showScreen(m_shownSize);
}

void SceneView::updateRulers() {
    // Where the screen's origin lies as seen from the canvas's parent. The canvas's position goes
    // negative as it is scrolled: an origin at 50 on a canvas at -120 gives -70.
    const QPointF shift = m_state.viewMatrix().map(QPointF()) + m_state.canvas.pos();
    const SceneObject* object = m_rulerType->isChecked() ? m_state.selected() : nullptr;
    // The zero point is the origin of the selected object's parent when "P" is on. With "S", or
    // with nothing selected, null is passed instead of a parent.
    const QPointF zero = contentMatrixOf(object ? object->parentObject() : nullptr).map(QPointF());
    m_topRuler->setScale({shift.x(), m_state.canvas.zoom(), zero.x()});
    m_leftRuler->setScale({shift.y(), m_state.canvas.zoom(), zero.y()});

    const GuidesContainer* guides = m_state.context.options.drawGuides ? m_state.guides() : nullptr;
    const GuideStyle style = m_state.guideStyle();
    // With guides switched off the rulers get an empty list, which removes the marks they had.
    for (RulersWidget* ruler : {m_topRuler, m_leftRuler})
        ruler->setGuides(guides ? guides->guides() : QVector<Guide>(), style);
}

void SceneView::showMousePos(QPoint globalPosition) {
    m_topRuler->setMousePos(globalPosition);
    m_leftRuler->setMousePos(globalPosition);
}

// Paints from the bottom up: the scene, the frame of the selected object, the building, the guides
// and finally the handles, which so stay visible over everything else. The painter arrives with
// the view matrix set.
void SceneView::paintScreen(QPainter& painter) {
    const Screen* screen = m_state.screen();
    if (!screen)
        return;
    const QTransform view = m_state.viewMatrix();
    const QRect visible = m_area->visibleRect();
    const SceneObject* selected = m_state.selected();
    m_renderer.draw(painter, visible, *screen, selected);
    // What covers the object, such as one with more depth that a new picture was dropped on, leaves its frame.
    if (selected && selected->kind() == ItemKind::Object && !selected->isHiddenInEditor() && isDrawn(selected))
        ScenePainter(painter, m_state.context.resources, {}).drawFrame(*selected);

    if (m_state.building) {
        // Building has its own coordinates. The left matrix of a Qt product applies first, so
        // points go from building to screen and then to canvas pixels. Without the restore, the
        // guides would be drawn with this matrix as well.
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setWorldTransform(m_state.buildingMatrix() * view);
        m_state.building->paint(painter);
        painter.restore();
    }
    if (m_state.context.options.drawGuides) {
        // The visible part is in canvas pixels and is mapped back for the guides: at zoom 2, a
        // width of 400 pixels is 200 units of the screen.
        m_state.guides()->draw(painter, view.inverted().mapRect(QRectF(visible)), m_state.guideStyle());
        m_guideCommands.paintObjectsNearActiveGuide(painter);
    }
    m_state.modifier.draw(painter, view);
}

// A guide under the pointer goes before an object there. When neither is hit, the menu stays empty
// and execMenu does not open it.
void SceneView::fillContextMenu(QMenu& menu, QPoint position) {
    if (const int guide = m_input.guideAt(position); guide != GuidesContainer::kNoGuide) {
        m_state.guides()->setActiveGuide(guide);
        m_guideCommands.fillGuideMenu(menu, guide);
    } else if (m_input.contextPress(position)) {
        if (m_state.modifier.mode() != TransformMode::None) {
            menu.addActions({m_actions.editObjectApply, m_actions.editObjectCancel});
            menu.addSeparator();
        }
        menu.addActions({m_actions.toggleObjectScale, m_actions.toggleObjectRotation, m_actions.toggleObjectVertex});
        menu.addSeparator();
        m_guideCommands.fillObjectMenu(menu);
    }
}

void SceneView::showRulerMenu(const RulersWidget& ruler, QPoint position) {
    GuidesContainer* guides = m_state.guides();
    if (!guides)
        return;
    QMenu menu;
    // Keeps the reach at 6 pixels whatever the zoom: at zoom 0.5 it is 12 units of the screen, at
    // zoom 3 it is 2.
    const double reach = kRulerMarkReach / m_state.canvas.zoom();
    // The search may find nothing, so the active guide is checked before its entries are added.
    // The two general entries are offered in any case.
    guides->setActiveGuide(guides->findGuide(ruler.isHorizontal(), ruler.coordinateAt(position), reach));
    if (guides->contains(guides->activeGuide()))
        m_guideCommands.fillGuideMenu(menu, guides->activeGuide());
    menu.addSeparator();
    menu.addActions({m_actions.toggleGuides, m_actions.deleteAllGuides});
    execMenu(menu, ruler.mapToGlobal(position));
}

// Expects the active guide to be set already. The first update lets it be painted as active while
// the menu is open, as exec returns only when the menu closes. The guides are then fetched anew,
// since the chosen action has run by that time and may have changed them, and the mark is taken
// off even if no menu was shown.
void SceneView::execMenu(QMenu& menu, QPoint globalPosition) {
    m_state.canvas.update();
    if (!menu.isEmpty())
        menu.exec(globalPosition);
    if (GuidesContainer* guides = m_state.guides())
        guides->setActiveGuide(GuidesContainer::kNoGuide);
    m_state.canvas.update();
}

void SceneView::changeEvent(QEvent* event) {
    // Texts already set on the actions do not follow a new language by themselves, so they are set
    // again.
    if (event->type() == QEvent::LanguageChange)
        m_actions.retranslate();
    QWidget::changeEvent(event);
}

} // namespace tessarine::level
