#pragma once

#include <QObject>
#include <QPoint>

class QAction;
class QActionGroup;
class QPainter;
class QToolBar;

namespace tessarine {
class Prompts;
}

namespace tessarine::level {

class GBreakedSpline;

/// A mode of the scene view in which clicks build geometry instead of picking objects.
/// All points are in the coordinates of the current scene, as far as nothing between it and the object is turned or
/// scaled; they follow that too.
class BuildingMode : public QObject {
    Q_OBJECT

public:
    BuildingMode(Prompts& prompts, QObject* parent) : QObject(parent), m_prompts(prompts) {}

    /// Returns true when the press took hold of something that drag() then moves. What lies less than `reach` away is
    /// hit.
    virtual bool press(QPoint point, double reach) = 0;
    virtual void drag(QPoint point) = 0;
    /// An arrow key was pressed.
    virtual void nudge(QPoint /*step*/) {}
    virtual void paint(QPainter& painter) const = 0;
    /// Leaves the mode without a question and without handing anything back: its scene is gone.
    virtual void abandon() = 0;

signals:
    void changed();
    void finished();

protected:
    [[nodiscard]] Prompts& prompts() const { return m_prompts; }
    /// `what` says what would go.
    [[nodiscard]] bool confirmDeletion(const QString& what);

    struct ActionText {
        const char* name;
        QString text;
        QString toolTip;
        const char* icon;
    };

    /// Appends an action to the tool bar; with a group it is one of the exclusive tools.
    QAction* addAction(QToolBar& toolBar, const ActionText& text, QActionGroup* tools = nullptr);
    static void setUpToolBar(QToolBar& toolBar, const char* name);
    /// For a bar that has all it needs. Without its captions it fits a small window, where its last button, the way
    /// out, would be hidden.
    static void shortenToolBar(QToolBar& toolBar);

    static void setMarkerPen(QPainter& painter, Qt::GlobalColor color);
    static void paintCurve(QPainter& painter, const GBreakedSpline& spline);
    /// Of the same size at every zoom.
    static void paintMarker(QPainter& painter, QPointF position, bool selected, const QString& name = {});

private:
    Prompts& m_prompts;
};

} // namespace tessarine::level
