/*
 * Checks which names the dialog for a new item takes, depending on the kind of item, and that the
 * offered size is 1024 by 768. Names are typed key by key, so unsuitable characters drop out
 * singly.
 */
#include "levelcomposer/dialogs/items/CreateItemDialog.h"
#include "tests/support/model/ModelRig.h"

#include <QLineEdit>
#include <QTest>
#include <QToolTip>

namespace tessarine::level {
namespace {

TEST(CreateItemDialog, TakesOnlyTheNamesThatItsKindAllows) {
    const test::ModelRig rig;
    // A folder name loses blanks and the hyphen. A scene may contain blanks but not consist of
    // them.
    const std::tuple<ItemKind, const char*, const char*, bool> cases[] = {
        {ItemKind::Folder, "a b-1_", "ab1_", true},
        {ItemKind::Screen, " ", "", false},
        {ItemKind::Scene, "a b", "a b", true},
        {ItemKind::Scene, "  ", "  ", false},
    };
    for (const auto& [kind, typed, name, accepted] : cases) {
        CreateItemDialog dialog(kind);
        dialog.prepare(*rig.layout);
        dialog.show();
        QTest::keyClicks(dialog.findChild<QLineEdit*>("nameLineEdit"), typed);
        QTest::keyClick(&dialog, Qt::Key_Return);
        EXPECT_EQ(dialog.result() == QDialog::Accepted, accepted) << typed;
        EXPECT_EQ(dialog.newItem().name, name);
        EXPECT_EQ(QSizeF(dialog.newItem().width, dialog.newItem().height), QSizeF(1024, 768));
    }
}

TEST(CreateItemDialog, SaysWhatTheFieldTakesWhenItRefusesATextThatIsPasted) {
    const test::ModelRig rig;
    CreateItemDialog dialog(ItemKind::Screen);
    dialog.prepare(*rig.layout);
    dialog.show();
    auto* field = dialog.findChild<QLineEdit*>("nameLineEdit");
    // Inserts the text in one piece, as pasting does, so it is refused as a whole.
    field->insert("Меню");
    EXPECT_TRUE(field->text().isEmpty());
    EXPECT_EQ(QToolTip::text(), "Latin letters, digits and _");
}

} // namespace
} // namespace tessarine::level
