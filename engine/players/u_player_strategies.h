#pragma once

#include "u_player.h"

// The computer players, from the simplest to the strongest.

class TPlayerAlwaysFold : public TPlayer {
public:
    using TPlayer::TPlayer;
    void ChooseAction() override; // folds even when he may check
};

class TPlayerAlwaysCall : public TPlayer {
public:
    using TPlayer::TPlayer;
    void ChooseAction() override;
};

class TPlayerFoldIfRaise : public TPlayer {
public:
    using TPlayer::TPlayer;
    void ChooseAction() override;
};

class TPlayerAlwaysRaise : public TPlayer {
public:
    using TPlayer::TPlayer;
    void ChooseAction() override;
};

// A player who rates his hand, then follows one rule before the flop and another one after it.
class TRatingPlayer : public TPlayer {
public:
    using TPlayer::TPlayer;
    void ChooseAction() final;

protected:
    virtual TActionCode PreFlopAction();
    virtual TActionCode PostFlopAction() = 0;
    virtual bool RaisesWhenBest() const { return false; } // and knows it

    TActionCode WeighAndBluff(int strength) const;
};

// Plays his hand by what it is worth in percent, no matter who else plays.
class TPlayerPercent : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
};

// Sees every hand to its end unless it begins badly.
class TPlayerActionSH : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PreFlopAction() override;
    TActionCode PostFlopAction() override { return TActionCode::Call; }
};

// Sees every flop.
class TPlayerActionAH : public TPlayerPercent {
public:
    using TPlayerPercent::TPlayerPercent;

protected:
    TActionCode PreFlopAction() override { return TActionCode::Call; }
};

// Plays the classes that his hand belongs to.
class TPlayerHolding : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
};

class TPlayerHoldingPro : public TPlayerHolding {
public:
    using TPlayerHolding::TPlayerHolding;
};

// Thinks less of his hand when the board may give others a straight or a flush; not so on the turn.
class TPlayerThreat : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
};

class TPlayerThreatPro : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
    bool RaisesWhenBest() const override { return true; }
};

// Compares what the hand costs him with the part of the chips in play that he may expect.
class TPlayerEV : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
    bool RaisesWhenBest() const override { return true; }
};

// Ranks his hand among all that could be held with the same board.
class TPlayerRanking : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
    bool RaisesWhenBest() const override { return true; }
};

class TPlayerRankingPro : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PostFlopAction() override;
    bool RaisesWhenBest() const override { return true; }
};

// Before the flop, these players also consider their position and how many are in the pot. The more raises,
// the fewer tricks they try.
class TPositionPlayer : public TRatingPlayer {
public:
    using TRatingPlayer::TRatingPlayer;

protected:
    TActionCode PositionAction();
    virtual bool StealsFromButton() = 0;
    void LoseNerve(int patience);
};

class TPlayerPercentPro : public TPositionPlayer {
public:
    using TPositionPlayer::TPositionPlayer;

protected:
    TActionCode PreFlopAction() override;
    TActionCode PostFlopAction() override;
    bool StealsFromButton() override { return true; }
};

class TPlayerEVPro : public TPositionPlayer {
public:
    using TPositionPlayer::TPositionPlayer;

protected:
    TActionCode PreFlopAction() override;
    TActionCode PostFlopAction() override;
    bool StealsFromButton() override;
};

// A player of the class that a type word such as "PercentPro" or "Very Easy" names. The strongest class for
// any other word.
std::unique_ptr<TPlayer> CreateComputerPlayer(TPoker& game, const std::string& name, const std::string& type);
