#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {
class GTable;
}

namespace tessarine::viewer::economy {

/// The parts of a text row that the economy gives a meaning.
enum class Sense { Name = 0, Description = 1, Closing = 2, Reminder = 4 };
/// The images that are attached to a text row.
enum class Picture { Icon = 1, Large = 2, Closing = 3 };

/// -1 when the row has no such image.
[[nodiscard]] int pictureOf(const Engine& engine, int textRow, Picture kind = Picture::Icon);
/// Asks for an image to be loaded with the screen, unless it is none.
void preload(ResourceLists& lists, int image);

/// One of the designer's objects that make up a window. Every operation does nothing when the id names no object, or
/// one of a class that cannot do it. The object is initialised first, wherever it stands.
class Widget {
public:
    static constexpr float kDimmed = 0.5F;

    Widget(GObject& owner, int id);

    explicit operator bool() const { return m_object != nullptr; }
    [[nodiscard]] GObject* object() const { return m_object; }
    /// The object when it is of a class that this library does not link.
    [[nodiscard]] Widget ofType(TypeCode type) const;
    [[nodiscard]] GTable* table() const;
    /// The table without its cells, ready to be filled; null for anything else. This may be asked for by a click
    /// within that very table.
    [[nodiscard]] GTable* emptiedTable() const;
    /// The number of the table's touched cell; -1 for none.
    [[nodiscard]] int touchedCell() const;

    const Widget& showValue(std::int64_t value, std::int64_t max = -1) const;
    /// For a time that is shown again and again as it runs. In milliseconds.
    const Widget& showTime(std::int64_t time) const;
    /// With the value as the maximum too, so that no limit of the designer's hides it.
    const Widget& showAmount(int value) const { return showValue(value, value); }
    /// Makes a counter show a second number after its own, or with nothing one number again.
    const Widget& showSecondValue(std::optional<int> value) const;
    const Widget& showText(int row, Sense sense = Sense::Name) const;
    const Widget& showLiteral(std::string_view text) const;
    const Widget& showImage(int image) const;
    const Widget& showPicture(int textRow, Picture kind = Picture::Icon) const;
    /// As `showImage`, and still after the object is initialised again.
    const Widget& keepImage(int image) const { return set("res", image).showImage(image); }
    const Widget& setVisible(bool visible) const;
    const Widget& setDimmed(bool dimmed) const;
    const Widget& set(std::string_view parameter, std::int64_t value) const;
    const Widget& set(std::string_view parameter, std::string_view value) const;
    /// As a script does it, so that a game that is kept between visits heeds it too.
    const Widget& give(std::string_view parameter, int value) const;
    const Widget& reinit() const;

    /// With the owner as the sender.
    void enter(std::string_view state) const;
    /// Unless it is in that state, or has gone on from it by itself: what it does on entering, such as a fanfare, is
    /// done once.
    void enterOnce(std::string_view state) const;
    /// The one in which a script begins.
    void enterFirstState() const;
    /// Without a sender.
    void tell(std::string_view state) const;
    /// For a button. One that is ready and pressed stays so, or the click would be lost.
    const Widget& enable(bool enabled) const;

private:
    GObject& m_owner;
    GObject* m_object;
};

/// Finds an object's widgets by id, or by the parameter that holds the id.
class Widgets {
public:
    explicit Widgets(GObject& owner) : m_owner(owner) {}

    [[nodiscard]] Widget operator[](int id) const { return {m_owner, id}; }
    [[nodiscard]] Widget operator[](std::string_view key) const { return {m_owner, m_owner.getParamInt(key, kNoId)}; }

private:
    GObject& m_owner;
};

/// Adds an image with a count on it. Frame N of `digits` stands for the count N; without a count it has no digits.
void addCountedCell(GTable& table, int image, int digits, std::optional<int> count);
/// Adds that many cells which all draw one template, as far as the table has room.
void addTemplateCells(GTable& table, GObject& rowTemplate, int count);
/// Makes a table fill and number its cells row by row, which drops them if it did not.
void numberByRows(GTable& table);
/// Shows the table from this column and row on.
void scrollTo(GTable& table, int column, int row);

} // namespace tessarine::viewer::economy
