/*
 * Plays hundreds of random commands on one project and checks after each that no record names a
 * file that is gone. RandomUser prepares the art, then act() picks one command with random items,
 * names and answers. The test compares both the base in memory and the stored one with the disk,
 * since a full disk can make them differ. In the end it frees the disk, reopens the project and
 * checks that no resource was lost and that nothing outside the base's directory has changed.
 */
#include "assetcomposer/base/commands/TreeCommands.h"
#include "tests/support/assets/AssetProject.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/random/Seeds.h"

#include <random>

namespace tessarine::assets {
namespace {

using testing::IsEmpty;

/// Plays a careless user: few names, so that they clash, some of them hostile, and any answer to any question. The disk
/// is full at times, and the program is killed.
class RandomUser {
public:
    // The names clash on purpose: some differ only in capitals or suffix, others repeat in a
    // second folder.
    RandomUser(test::AssetProject& rig, unsigned seed) : m_rig(rig), m_random(seed) {
        for (const char* name : {"a.png", "A.PNG", "a.jpg", "a.1.png", "b.png", "b/a.png", "b/b.png", "skin.png"})
            m_pictures << rig.picture(name, {8, 8}, {1, 2, 3, 4});
        m_pictures << rig.artFile("junk.png");
        // These go to the commands for sounds, configurations and particles, whatever their kind,
        // so a picture or a mask may be offered as a sound.
        m_others = QStringList{rig.artFile("a.ogg"), rig.artFile("b.ogg"), rig.artFile("a.msk"), m_pictures.front()};
        m_model = rig.objModel("a.obj");
        const QByteArray map = R"({"tilesets": [{"image": "a.png"}, {"image": "b.png"}]})";
        m_maps = QStringList{rig.artFile("a.json", map), rig.artFile("b/a.json", map)};
    }

    void act() {
        // All questions of one command get the same answer, and Yes is as likely as the other two
        // together. Assigning also drops answers that the last command left over.
        m_rig.prompts.answers.assign(8, oneOf(std::vector{Answer::Yes, Answer::Yes, Answer::Ignore, Answer::Cancel}));
        m_rig.clock.sleep(1000);
        TResourcesDir& folder = *any<TResourcesDir>();
        ResourceAdder& adder = m_rig.adder;
        // Built anew for each step, because the lambdas refer to the folder chosen above, and an
        // earlier command may have deleted the one before.
        const std::vector<std::function<void()>> commands{
            [&] { folder.addFolder(name()); },
            [&] { m_rig.base().addContainer(name()); },
            [&] {
                adder.addImages(folder, {picture(), picture()});
            },
            [&] {
                adder.addAnimation(folder, {picture(), picture()});
            },
            [&] { adder.addSounds(folder, {oneOf(m_others)}); },
            [&] { adder.addConfig(folder, oneOf(m_others)); },
            [&] { adder.addMagicParticles(folder, oneOf(m_others), picture()); },
            [&] { adder.add3DModels(folder, {m_model}); },
            [&] { renameItem(*any<TTreeItem>(), name()); },
            [&] { moveItems({any<TTreeItem>()}, folder); },
            [&] {
                // The two are drawn independently, so they may be the same item, or one may lie
                // inside the other.
                moveItems({any<TTreeItem>(), any<TTreeItem>()}, folder);
            },
            [&] { convertDirToContainer(folder); },
            [&] { convertDirToAnimation(folder, {}); },
            with<TResourcesContainer>([&](auto& container) { convertContainerToDir(container); }),
            [&] { adder.importTilesConfig(folder, oneOf(m_maps)); },
            with<TImageResource>([&](auto& image) { adder.replaceImage(image, picture()); }),
            with<TImageResource>([&](auto& image) { image.setHasMask(!image.frame().hasmask); }),
            with<TAnimationResource>([&](auto& animation) { adder.addAnimationFrames(animation, {picture()}); }),
            with<TAnimationResource>([&](auto& animation) { adder.replaceAnimationFrame(animation, 0, {picture()}); }),
            with<TAnimationResource>([&](auto& animation) { animation.deleteFrames({0}); }),
            with<TTreeItem>([&](auto& item) {
                // deleteItems would accept the base too, and the following steps need it.
                if (item.level() > 1)
                    deleteItems({&item});
            }),
            [&] {
                // Ends the full disk before the project is opened again.
                m_disk.reset();
                m_rig.reopen();
            },
            [&] {
                m_disk.reset();
                m_rig.restart();
            },
            [&] { m_disk ? m_disk.reset() : static_cast<void>(m_disk.emplace()); },
        };
        oneOf(commands)();
    }

private:
    template <typename List>
    typename List::value_type oneOf(const List& list) {
        // The list must not be empty, as its size is the divisor. The index is an int so that this
        // serves Qt's lists and vectors alike.
        return list[static_cast<int>(m_random() % list.size())];
    }
    template <typename Item>
    Item* any() {
        // Collected on each call, since every command may add or remove items. Without any, the
        // result is null.
        const std::vector<Item*> items = m_rig.base().all<Item>();
        return items.empty() ? nullptr : oneOf(items);
    }
    template <typename Item>
    std::function<void()> with(std::function<void(Item&)> command) {
        // Picks the item when the command runs, not when the list is built. If the base has none
        // of that kind, the step does nothing.
        return [this, command] {
            if (Item* item = any<Item>())
                command(*item);
        };
    }
    QString picture() { return oneOf(m_pictures); }
    // Two of these lead out of the folder, one is the name of the base's own file, and others
    // differ only in capitals or look like a picture's file.
    QString name() { return oneOf(QStringList{"a", "A", "b", "art", "c", "a.png", "..", "../art", "main.vova"}); }

    test::AssetProject& m_rig;
    std::mt19937 m_random;
    // Has a value as long as the disk is full. Destroying the user therefore frees the disk as
    // well.
    std::optional<test::FullDisk> m_disk;
    QStringList m_pictures;
    QStringList m_others;
    QStringList m_maps;
    QString m_model;
};

/// The files that the elements below `element` name and the base's directory lacks.
QStringList missingFiles(const XmlElement& element, const QString& directory) {
    QStringList missing;
    for (const auto& child : element.children()) {
        // The frames of an animation lie in a folder of its name, so their path needs this extra
        // part.
        const QString frames = element.name() == "animation" ? element.attribute("nm") + '/' : QString();
        const QString file = child->attribute("dir") + frames + child->attribute("src");
        if (child->hasAttribute("src") && !QFileInfo(directory + file).isFile())
            missing << file;
        // A mask lies beside its picture and differs in the suffix, as a.msk does from a.png.
        if (child->hasAttribute("hasmask") && !QFileInfo(directory + replaceSuffix(file, "msk")).isFile())
            missing << file + " (its mask)";
        missing << missingFiles(*child, directory);
    }
    return missing;
}

QMap<QString, QByteArray> filesOutsideBase(const test::QtTemporaryFolder& folder) {
    QMap<QString, QByteArray> contents;
    for (const std::string& file : folder.files()) {
        // The commands may write to these two places. Everything else is kept with its contents,
        // so a file that was added, lost or altered shows in the comparison, the source art
        // included.
        if (!file.starts_with("project/main/") && file != "project/viewer.db")
            contents.insert(file.c_str(), folder.read(file.c_str()));
    }
    return contents;
}

struct RandomCommands : testing::TestWithParam<unsigned>, test::AssetProject {};

TEST_P(RandomCommands, EveryElementKeepsItsFileAndNothingChangesOutsideTheBase) {
    // Optional, so that it can be destroyed before the test ends. It comes before the snapshot
    // below because its constructor writes the art files.
    std::optional<RandomUser> user(std::in_place, *this, GetParam());
    const QMap<QString, QByteArray> outside = filesOutsideBase(folder);
    for (int step = 0; step < 400; ++step) {
        user->act();
        // The next step may be the last before the program is killed.
        const std::unique_ptr<XmlElement> stored = storedBase();
        // With a full disk the stored base may lag behind the one in memory, but even then each
        // file it names must still be there.
        for (XmlElement* document : {&base().document(), stored.get()})
            ASSERT_THAT(missingFiles(*document, folder / "project/main/"), IsEmpty()) << "step " << step;
    }
    // Frees the disk, so that the reopening below can store what is still unsaved.
    user.reset();
    const std::size_t resources = base().all<TBaseResource>().size();
    // Otherwise a run that lost everything would pass the comparisons below.
    EXPECT_GT(resources, 0);
    reopen();
    EXPECT_EQ(base().all<TBaseResource>().size(), resources);
    EXPECT_THAT(missingFiles(*storedBase(), folder / "project/main/"), IsEmpty());
    // While the disk was full, a deleted one may have stayed there.
    EXPECT_GE(rows("SELECT * FROM Model").size(), base().all<T3DModelResource>().size());
    EXPECT_EQ(filesOutsideBase(folder), outside);
}

// The parameter's name becomes part of the test's name, so a failure shows its seed.
INSTANTIATE_TEST_SUITE_P(Seed, RandomCommands,
                         testing::ValuesIn(test::seedsOr({0, 1, 2, 3, 4, 5, 1037, 3015, 491508194, 491508307})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::assets
