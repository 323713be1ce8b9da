/*
 * Draws the cards in two passes, all backs and then all faces, so that no back covers another
 * card's face. For each side backScale or faceScale turns the card's openness, its motion and the
 * settings into a scale, and drawSide draws the images at that scale about the card's position. A
 * scale of 0 on either axis means that the side is not drawn. Both passes use the order from
 * drawingOrder, with the raised cards last.
 */
#include "viewer/games/memory/CardPainter.h"

#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer::memo {
namespace {

using Style = CardPainter::Style;

constexpr GVec2f kWhole{1, 1};
constexpr GVec2f kHidden{0, 0};

bool turns(AnimType type) {
    return type == AnimType::TurnAcross || type == AnimType::TurnDown;
}

// Only one axis narrows; the other keeps its full size.
GVec2f turned(AnimType type, float width) {
    return type == AnimType::TurnAcross ? GVec2f{width, 1} : GVec2f{1, width};
}

bool showsFoundBack(const Card& card) {
    return card.found && card.motion != Card::Motion::Opening;
}

struct Sides {
    GVec2f back;
    GVec2f face;
};

/// The card rises with its back up, shows its sides by turns, and comes down with its face up.
Sides revolve(const Revolution& revolution, float openness) {
    // The half turn less makes the card end on its face. With 2 turns of 400 and a takeoff of 100,
    // the spin takes 600 and the whole way 800.
    const float spinTime = (static_cast<float>(revolution.count) - 0.5F) * revolution.time;
    const float time = openness * (2 * revolution.takeoffTime + spinTime);
    const auto lifted = [&](float timeInAir) {
        // Without a takeoff time there is nothing to divide by, and the scale stays 1.
        return kWhole * (revolution.takeoffTime > 0
                             ? std::lerp(1.0F, revolution.takeoffScale, timeInAir / revolution.takeoffTime)
                             : 1);
    };
    const float spun = time - revolution.takeoffTime;
    if (spun <= 0)
        return {lifted(time), kHidden};
    if (spun > spinTime)
        return {kHidden, lifted(revolution.takeoffTime - (spun - spinTime))};
    // The half that is added starts the spin in the middle of the back's share. With a turn of 400
    // the back shows until 100, the face until 300, the back until 500, and then the face to the
    // end at 600.
    const float partOfTurn = std::fmod(spun / revolution.time + 0.5F, 1.0F);
    return partOfTurn >= 0.25F && partOfTurn < 0.75F ? Sides{kWhole, kHidden} : Sides{kHidden, kWhole};
}

GVec2f backScale(Style style, const MemoSettings& settings, const Card& card) {
    const AnimType type = settings.animType;
    // At rest the back is whole even on an open card, whose face is then drawn over it.
    if (style == Style::Classic && type == AnimType::Revolve)
        return card.motion == Card::Motion::Rest ? kWhole : revolve(settings.revolution, card.openness).back;
    if (style == Style::Classic && settings.foundCards == FoundCards::Vanish && showsFoundBack(card))
        return kHidden;
    if (style != Style::FacesOnly && turns(type))
        return turned(type, std::max(1 - 2 * card.openness, 0.0F));
    // Classic keeps the back lying under the face; the other styles show no back for these
    // animations.
    return style == Style::Classic ? kWhole : kHidden;
}

GVec2f faceScale(Style style, const MemoSettings& settings, const Card& card) {
    const AnimType type = settings.animType;
    // Comes first, because the last return would show a closed card's face whole.
    if (card.openness == 0)
        return kHidden;
    if (type == AnimType::Zoom)
        return kWhole * card.openness;
    if (turns(type))
        return turned(type, std::max(2 * card.openness - 1, 0.0F));
    if (style == Style::Classic && type == AnimType::Revolve && card.motion != Card::Motion::Rest)
        return revolve(settings.revolution, card.openness).face;
    return kWhole;
}

std::vector<const Card*> drawingOrder(const std::vector<Card>& cards, const CardList& raised) {
    std::vector<char> isRaised(cards.size());
    // The index comes from the pointer, so the raised cards must be elements of this same vector.
    for (const Card* card : raised)
        isRaised[card - cards.data()] = true;
    std::vector<const Card*> order;
    order.reserve(cards.size());
    for (std::size_t i = 0; i < cards.size(); ++i) {
        if (!isRaised[i])
            order.push_back(&cards[i]);
    }
    order.insert(order.end(), raised.begin(), raised.end());
    return order;
}

} // namespace

void CardPainter::draw(IGRender& render, IGResImg& images, const MemoSettings& settings, const std::vector<Card>& cards,
                       const CardList& raised) const {
    const auto drawFrame = [&](int image, int frame) {
        // A frame past the end shows the last one, so frame 5 of an image with 3 frames gives 2;
        // the result never falls below 0.
        images.draw(image, std::max(std::min(frame, images.frameCount(image) - 1), 0), render);
    };
    const auto drawSide = [&](const Card& card, GVec2f sideScale, auto drawImages) {
        if (sideScale.x == 0 || sideScale.y == 0)
            return;
        render.pushMatrix();
        render.translate(card.position.x, card.position.y);
        render.scale(scale * sideScale.x, scale * sideScale.y);
        drawImages();
        render.popMatrix();
    };
    const std::vector<const Card*> order = drawingOrder(cards, raised);
    for (const Card* card : order) {
        drawSide(*card, backScale(style, settings, *card),
                 [&] { drawFrame(backs, showsFoundBack(*card) ? settings.foundBack : settings.normalBack); });
    }
    for (const Card* card : order) {
        drawSide(*card, faceScale(style, settings, *card), [&] {
            if (settings.animType == AnimType::Fade && style != Style::FacesOnly)
                render.setAlpha(card->openness);
            drawFrame(faceBackground, 0);
            drawFrame(card->image, card->frame);
        });
    }
}

} // namespace tessarine::viewer::memo
