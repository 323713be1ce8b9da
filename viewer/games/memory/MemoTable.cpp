/*
 * Sets up one game from the parameters of its object: it reads the level, fits the shared settings
 * to it, builds the reporter and then the rule set that "memoType" names. Each rule set has its
 * own group of parameters and its own set-up method, which chooses the painter's style, finds the
 * size of a card, lays the cards out and hands them to the rules. The order matters throughout,
 * since the settings need the level, the reporter refers to the settings, and the layout needs the
 * final card size.
 */
#include "viewer/games/memory/MemoTable.h"

#include "viewer/core/Engine.h"
#include "viewer/games/memory/rules/Deal.h"
#include "viewer/games/memory/rules/GMemoClassicAction.h"
#include "viewer/games/memory/rules/GMemoCopyAction.h"
#include "viewer/games/memory/rules/GMemoFindOwnAction.h"
#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer::memo {
namespace {

enum class AutoScale { None, Fill, Shrink };

// The function refers to the engine's images and not to the game, so it may be used as long as the
// engine lives.
MemoLevel::FrameCounts frameCountsOf(const GObject& game) {
    return [&images = game.engine().images](int image) { return images.frameCount(image); };
}

// An image that cannot be set gives a size of zero, for which scaleToFit() answers 1.
GVec2f sizeOf(const GObject& game, int image, int frame = 0) {
    GClip clip(game.engine().images);
    if (!clip.setRes(image))
        return {};
    clip.setFrame(frame);
    return {clip.w(), clip.h()};
}

/// The first group of a tag, or an empty one.
const GData& groupOf(const GObject& game, std::string_view tag) {
    // Static, so that the returned reference stays valid. Reading from the empty group gives the
    // caller's defaults, which spares the set-up methods a check for null.
    static const GData kEmpty;
    const GData* group = game.params().findChild(tag);
    return group ? *group : kEmpty;
}

/// The copy game has no players, whatever its groups say.
MemoSettings readSettings(const GObject& game, MemoType type, const MemoLevel& level) {
    MemoSettings settings(game.params());
    // A table too small for one group holds one of all its cards.
    const int cards = level.cardCount() - static_cast<int>(level.fakes.size() + settings.bonuses.size());
    settings.groupSize = std::clamp(cards, 1, settings.groupSize);
    if (type != MemoType::Classic && type != MemoType::FindOwn)
        settings.players.clear();
    return settings;
}

} // namespace

// The mere presence of "lvlfile" decides for the file; if it then fails to load, the parameters
// are not tried.
MemoLevel readLevel(const GObject& game) {
    if (!game.params().has("lvlfile"))
        return MemoLevel::fromParams(game.params(), frameCountsOf(game));
    return MemoLevel::Load({game.engine().rootDir, game.getParamStr("lvlfile"), game.getParamInt("lvlnum"),
                            game.getParamInt("rules_preset", -1)},
                           frameCountsOf(game));
}

// The members are initialised in the order of their declaration, on which this relies:
// readSettings() uses the type and the level, and the reporter keeps a reference to the settings.
// The players must already be cleared for the copy game at that point, as the reporter resets
// their counters when it is built.
MemoTable::MemoTable(GObject& game, MemoReporter::Reactions reactions)
    : type(static_cast<MemoType>(game.getParamInt("memoType"))), level(readLevel(game)),
      settings(readSettings(game, type, level)), reporter(game, settings, std::move(reactions)) {
    // Before the set-up, so that the rules start with the limit already known.
    readLimit(game);
    if (type == MemoType::Classic)
        setUpClassic(game);
    else if (type == MemoType::FindOwn)
        setUpFindOwn(game);
    else if (type == MemoType::Copy)
        setUpCopy(game);
}

// Works from the parameters and the unchanging level, not from the previous limit. A limit that
// was dropped can therefore come back when "mod" changes to one that the level supports.
void MemoTable::readLimit(const GObject& game) {
    settings.limit = static_cast<Limit>(game.getParamInt("mod"));
    // A level that does not say how much time or how many turns there are would be lost at once.
    if ((settings.limit == Limit::Time && level.time <= 0) || (settings.limit == Limit::Turns && level.turns <= 0))
        settings.limit = Limit::None;
}

// The back gives the natural size of a card. The scale is found from that, and only the scaled
// size goes into the layout, so the cards drawn, their places and the rectangle that is hit all
// agree.
void MemoTable::setUpClassic(const GObject& game) {
    const GData& own = groupOf(game, "memoClassicPars");
    painter = {CardPainter::Style::Classic, level.backs, level.pictureBackground};
    if (game.params().findChild("memoClassicPars"))
        cardSize = sizeOf(game, level.backs);
    const float fitting = level.scaleToFit({game.w, game.h}, cardSize, settings.gap);
    const auto autoScale = static_cast<AutoScale>(game.getParamInt("autoSc"));
    // A factor of 0.8 is applied in both modes, one of 1.5 only by Fill.
    if (autoScale == AutoScale::Fill || (autoScale == AutoScale::Shrink && fitting < 1))
        painter.scale = fitting;
    cardSize = cardSize * painter.scale;

    Random& random = game.engine().random;
    std::vector<Card> cards = dealGroups(level, level.layOut(cardSize, settings.gap), settings.bonuses,
                                         {settings.groupSize, own.getBool("subType")}, frameCountsOf(game), random);
    const GMemoClassicAction::Terms terms{level.time, level.turns, own.getInt("sc", 10)};
    auto classic = std::make_unique<GMemoClassicAction>(std::move(cards), settings, terms, random, reporter);
    // Called while the pointer still has the concrete type; rules holds it as a GMemoAction.
    classic->showTerms();
    rules = std::move(classic);
}

// The cards keep their natural size here, as "autoSc" is not consulted. The number of players goes
// into the deal, which also returns the picture that belongs to each of them.
void MemoTable::setUpFindOwn(const GObject& game) {
    const GData& own = groupOf(game, "memoFindOwnPars");
    painter = {CardPainter::Style::FindOwn, own.getInt("bg", kNoId)};
    cardSize = sizeOf(game, painter.backs);
    OwnDeal deal = dealOwnPictures(
        level.layOut(cardSize, settings.gap), settings.players.size(), own.getInt("targetNum", 2),
        {own.getInt("pict", kNoId), own.getInt("pictNeutral", kNoId)}, frameCountsOf(game), game.engine().random);
    // Set before the rules exist, so that the first cards found already place the flyer in the
    // game's coordinates.
    reporter.ownsFlyer = true;
    reporter.showPlayerFrames(deal.playerFrames);
    const GMemoFindOwnAction::Points points{own.getInt("scoreOwn", 20), own.getInt("scoreOther", -20),
                                            own.getInt("scoreNeutral", 10), own.getBool("scoreMultiplier", true)};
    rules = std::make_unique<GMemoFindOwnAction>(std::move(deal.cards), settings, points, reporter);
}

// The rules are not given the shared settings but terms of their own, so the preview of the
// pattern follows "preShowNeeded" and "preShowTm" of this group and not those of the game.
void MemoTable::setUpCopy(const GObject& game) {
    const GData& own = groupOf(game, "memoCopyPars");
    Random& random = game.engine().random;
    // A frame of -1, or none, draws one of the image's frames at random.
    const auto faceOf = [&](std::string_view imageKey, std::string_view frameKey) {
        const int image = own.getInt(imageKey, kNoId);
        const int frame = own.getInt(frameKey, -1);
        return GMemoCopyAction::Face{image, frame != -1 ? frame : random.below(game.engine().images.frameCount(image))};
    };
    // Drawn once and kept, because the correct and the wrong picture use the same frame from their
    // own images. A separate draw for each could show three different motifs.
    const GMemoCopyAction::Face picture = faceOf("imgs0", "imgId");
    const GMemoCopyAction::Terms terms{.picture = picture,
                                       .correct = {own.getInt("imgs1", kNoId), picture.frame},
                                       .wrong = {own.getInt("imgs2", kNoId), picture.frame},
                                       .background = faceOf("bgs", "bgId"),
                                       .targets = parseIntList(own.getStr("emptyArray")),
                                       .iterations = own.getInt("numIters", 1),
                                       .pause = own.getFloat("levelEndPause", 500),
                                       .showsPattern = own.getBool("preShowNeeded", true),
                                       .patternTime = own.getFloat("preShowTm", 2000)};
    painter = {CardPainter::Style::FacesOnly};
    cardSize = sizeOf(game, picture.image);
    rules = std::make_unique<GMemoCopyAction>(level.layOut(sizeOf(game, picture.image, picture.frame), settings.gap),
                                              terms, random, reporter);
}

} // namespace tessarine::viewer::memo
