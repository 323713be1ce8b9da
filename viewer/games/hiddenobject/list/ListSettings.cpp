/*
 * Turns the parameters of a list into typed settings once, when they are constructed. Selection
 * and scoring rules are read by helpers of their own, and the rest is filled in by the
 * constructor's body. A later change of the parameters does not reach these values. The cells and
 * the results keep a reference to the settings, so the settings have to outlive them.
 */
#include "viewer/games/hiddenobject/list/ListSettings.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

// The limits are -1 when their key is missing, which keeps that case apart from a limit of 0.
SelectionRules readSelection(const GData& list) {
    constexpr int kUsualCount = 4;
    return {.wanted = list.getInt("num", kUsualCount),
            .mostOfOneGroup = list.getInt("max", -1),
            .mostActive = list.getInt("numact", -1),
            .mostVisible = list.getInt("numvis", -1),
            .preferenceWhileFilling = list.getFloat("prefProbAct"),
            .preferenceWhenFull = list.getFloat("prefProb"),
            .groupsByText = list.getBool("unTxtID"),
            .sharesTexts = list.getBool("same_txt"),
            .hidesOthers = list.getBool("hide"),
            .spreads = list.getBool("undist")};
}

ScoreRules readScoring(const GData& list) {
    // This stands in only when "cmb2Tm" is missing. A 0 that is given stays 0.
    constexpr int kUsualStepTimeMs = 3000;
    constexpr int kUsualMisses = 5;
    return {.perFind = list.getInt("score"),
            .finalFactor = list.getInt("scoreM", 1),
            .perSecondLeft = list.getInt("bonusTime"),
            .speedBonus = list.getInt("bonusS"),
            .speedGap = list.getInt("bonusT"),
            .speedBonusGrows = list.getInt("grow") != 0,
            .comboGap = list.getInt("comboInt"),
            .comboFactor = list.getInt("cmbCoef"),
            .findsForComboStar = list.getInt("comboNum"),
            .multiplierSteps = list.getInt("cmb2Num", 1),
            .multiplierStepTime = list.getInt("cmb2Tm", kUsualStepTimeMs),
            .missesForPenalty = list.getInt("wrngC"),
            .missSeriesTime = list.getInt("wrngT"),
            .penalty = list.getInt("delS"),
            .accuracyForStar = list.getFloat("accuracy"),
            .mostMissesForStar = list.getInt("starWrAcc", kUsualMisses)};
}

} // namespace

ListSettings::ListSettings(const GObject& list)
    : selection(readSelection(list.params())), scoring(readScoring(list.params())), speeds(Flight::Speeds::of(list)) {
    // A missing kind is 1 and a negative one becomes 0, but there is no upper bound. The number is
    // also part of the keys of stored results, so renumbering the enum would cut games off from
    // their records.
    kind = static_cast<ListKind>(std::max(list.getParamInt("kind", 1), 0));
    anomaly = static_cast<AnomalyKind>(list.getParamInt("anom"));
    kit = list.getParamInt("kit", -1);
    timeLimit = list.getParamFloat("tmGm", -1);
    endsWhenTimeIsUp = list.getParamBool("tmInt");
    missTimePenalty = list.getParamFloat("tmPen");
    blockTime = list.getParamFloat("blockTime");
    // Without the key the delay is one second, as the value is in milliseconds.
    closeDelay = list.getParamFloat("tmWt", kMillisecondsPerSecond);
    takesTaps = list.getParamBool("finger_tap");
    dragsAreMisses = list.getParamBool("tchMvPen");
    refindsAreMisses = list.getParamBool("clkFndPen");
    dragTolerance = list.getParamFloat("mvSens");
    // This is on unless the list turns it off, unlike the switches around it that name no default.
    findsOutOfView = list.getParamBool("canInvis", true);
    // Found cells then stay crossed out. Only a vanishing icon is still removed, at the find
    // itself.
    keepsFoundCells = list.getParamBool("cross");
    reportsHints = list.getParamBool("flurry");
    stays = list.getParamBool("stay");
    // Any number other than 0 switches this on, even a negative one.
    shrinks = list.getParamInt("scale_object") != 0;
    fades = list.getParamInt("alpha_object") != 0;
    hidesActors = list.getParamBool("hideact", true);
    fliesAsRowImage = list.getParamBool("actorIco");
    actorTime = list.getParamFloat("tmActor");
    actorHideDelay = list.getParamFloat("tmWtHide");
    differenceBehaviour = list.getParamInt("difbeh");
}

} // namespace tessarine::viewer::hidden
