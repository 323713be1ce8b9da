#pragma once

#include <QImage>
#include <QPointF>
#include <QStringList>

#include <vector>

namespace tessarine::assets {

/// A soft round brush.
struct Brush {
    /// The radius in pixels.
    int size = 20;
    /// The percentage of the radius that erases at full strength.
    int hardness = 0;
    /// The percentage of alpha that the centre takes away.
    int opacity = 50;
};

/// Lowers the alpha under one dab of the brush; colours stay.
void eraseAt(QImage& image, QPointF centre, const Brush& brush);

/// Erases a working copy of an image stroke by stroke, and steps back and forth through the strokes.
class Eraser {
public:
    explicit Eraser(const QImage& image = {}) : m_source(image), m_working(image) {}

    [[nodiscard]] const QImage& image() const { return m_working; }

    void beginStroke(const Brush& brush, QPointF point);
    void continueStroke(QPointF point);
    void undo();
    void redo();

    /// One text a stroke: "size,hardness,opacity|x:y;x:y;".
    [[nodiscard]] QStringList strokeTexts() const;

private:
    struct Stroke {
        Brush brush;
        std::vector<QPointF> dabs;
    };

    void replay(const Stroke& stroke);

    QImage m_source;
    QImage m_working;
    std::vector<Stroke> m_strokes;
    std::vector<Stroke> m_undone;
};

} // namespace tessarine::assets
