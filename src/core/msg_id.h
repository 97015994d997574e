/*
 * Defines the messages of the bus in one table, CR_MESSAGES, and expands it with small row macros.
 * One expansion makes the enumerators of eMsg, the next makes a Payload specialization for each of
 * them, and MsgByName expands the table once more to compare names. Number, name and carried type
 * therefore can't drift apart: a change to a row reaches all three. Each user defines CR_ROW with
 * four parameters just before the expansion and undefines it after, so the name is free for the
 * next. The carried classes are only declared, which keeps their headers out of every file that
 * includes this one.
 */
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace gin::game {
// Carried by eGameEmoji (1036). A declaration is enough here because Payload only makes an alias
// of the type, and an alias to an incomplete class is legal. Code that creates a DynamicChat, asks
// for its size or reads a field must include the full class first, or it fails to compile at that
// place and not here.
class DynamicChat;
// Carried by ePlayerInto (1002). The row spells the type as gin::game::RivalEnter and is expanded
// inside namespace cr, where the search for gin starts in cr and goes outwards. A namespace called
// gin within cr would hide this one and break the rows that begin with gin::, so none may be
// added.
class RivalEnter;
// Carried by two rows that run in opposite directions: eShowGameChatPop (1033) brings a line from
// the table to the bubble at a seat, eGameChat (1135) takes the player's own line to the table. As
// both hold the same type, the compiler can't notice when one id is used in place of the other;
// whoever edits a sender or a listener must check the id itself.
class RoomChat;
// Carried by eR500ReapDetail (1165), the answer to eR500SendDetail (1164). The question is a void
// row, so it can't say which rounds or players are wanted, and the answer has to bring the points
// of all rounds. Narrowing the question would mean giving row 1164 a type, and then changing those
// who say it and those who listen.
class Rummy500ScoreList;
// Carried by eRefTrusteeshipState (1070). Mind the capital letter: the class has "TrusteeShip",
// the message "Trusteeship". MsgByName compares whole names with their case, so
// "eRefTrusteeshipState" gives 1070 while "eRefTrusteeShipState" matches no row and ends as eNone,
// without any other sign that the name was wrong.
class S2CChangeTrusteeShip;
}  // namespace gin::game
namespace gin::role {
// Carried by eRefreshFriendListWhenAdd (1048). Its counterpart for a lost friend,
// eRefreshFriendListWhenDelete (1047), holds only a std::string_view. One handler for both must
// therefore look at the id before it reads the value, and must not treat the two as the same list
// with something added or taken away.
class FriendList;
// Carried by eRefreshBlackListWhenAdd (1049). Friends have a row for adding and one for deleting,
// but the table has no deleting row for blocked players. A listener that shows the blocked can
// follow additions by this message; it can't learn from a message of that kind that someone was
// taken off the list again.
class ResultBlackList;
// Carried by eRefreshOnlineAndOutLine (1051), one id for a friend who comes and for one who goes.
// The id doesn't tell the two apart, so a listener has to take the direction from the value. It
// needs the full class for that: with this declaration alone none of its members can be reached.
class RetFriendOnLine;
}  // namespace gin::role

namespace cr {

// Carried by eRefreshTutorialArrowWhenGroupCards (1062). The row names the class itself and not a
// pointer, so Payload gives Node where one might expect Node*. A template built on Payload that
// wants to hand over a pointer or a reference has to add it, and must not declare a variable of
// the bare type while Node is incomplete.
class Node;
// Carried by eGetGameViewIns (1058), again as the class and not as a pointer. The row takes the
// base class, so a listener gets no more than UIBase offers and needs a cast for anything special
// to one table's view. The sender must include the full class of its view: only then does the
// compiler know that a pointer to it converts to UIBase*.
class UIBase;
// Carried by eGetTutorialViwIns (1059), the counterpart of eGetGameViewIns: there the table shows
// its view to the lessons, here the lessons show theirs to the table. While the class is only
// declared, its bases are unknown, so a pointer to it converts to no base pointer. The message's
// odd spelling is part of the name that MsgByName looks for.
class noviceGuide_view;
// A scoped enum without a stated base has int beneath it, so this line already makes a complete
// type: it can be stored, copied and compared before its enumerators are known. The definition
// must keep int, as another base would contradict this line and fail to compile. In eGoToLobbyItem
// (1068) and eRefGameChipsData (1071) the value says which game is meant; the stakes that 1071
// announces are not in it.
enum class PlayMethodType;
// Carried by eFreshHeadResult (1128) and eFreshHeadThanDecisions (1129), which read the same
// values differently. In the first they mark a winner or a loser. In the second LastWin means that
// a side show was accepted, and nobody has won anything yet. A handler shared by both rows must
// therefore check the id before it draws a result.
enum class ResuitFreshType;
// Not to be confused with eMsg: that one numbers the messages of this bus, this one names the
// request that eHttpSendTimeOut (1077) reports as unanswered. Both are scoped enums, so neither
// converts to the other without a cast and a mix-up fails to compile. The int32_t is part of the
// declaration, and the definition has to state the same base.
enum class eMsgId : int32_t;
// Carried by eChangeCard (9). The rows around it that concern one card, ePlayCard (8) and
// eForcePlayCard (16), hold a bare int; a move within the hand has its own struct. Type and
// message differ only by the leading e, so take care with a search and replace: the struct may be
// renamed in its row, the message's name may not.
struct ChangeCard;
// Carried in a std::vector by eUpdateCardSequence (1030), where the order of the elements is the
// news itself: sorting the vector before it is read would lose it. Naming a vector of an
// incomplete type instantiates nothing, so the row compiles with this declaration, but calling
// size(), looping over it or destroying it needs the full struct.
struct GinVodiData;
// Carried by eTableShowFresh (1153), which two games share. The same id reports a meld that was
// just laid and one that has grown, so a listener must expect news of a meld it already shows and
// update that one. Adding a new meld at each message would put the same cards on the table twice.
struct MeldNews;
// Carried by eGameNetMsgSend (1141). Even a row that its text calls unused is expanded with the
// others, so its type must be declared for as long as the row stands: without this line the
// specialization for 1141 would not compile. The row itself has to stay too, since its number and
// name are shared with data packs and scripts.
struct NetMsg;
// Carried by eGen (17) and eKike (18). Both ways to end an offline round bring the same struct, so
// it is the id that separates a gin from a knock, and a handler that passes on only the value
// loses that difference. The third ending, eJieSuan (19), is void: the stock is empty, there is no
// winner and so no result to hand over.
struct OfflineResult;
// Carried by eRBShowGolds (1177), for a single chip that flies at once. Its neighbour
// eRBFreshGolds (1176) reports placed bets but is void, so a listener there must fetch the bets
// itself, while here the struct comes along. Turning one row into the other changes what each
// listener has to know beforehand.
struct RBThrow;
// Carried by eReceCard (2) as std::vector<VodiData>, which may stand in the row because it has no
// comma. Angle brackets don't protect commas from the preprocessor: the map behind Prices, written
// out in row 1082, would make six arguments out of four and break the expansion. Types with
// several template arguments therefore need an alias such as the one below.
struct VodiData;
// Carried by eRadioTableMsg (1097) and eRefreshLobbyChatTips (1100). A declaration like this must
// stand before the table is expanded into Payload, not before the macro's text, which nobody
// checks until then. The enum and MsgByName drop the type column, so a forgotten declaration goes
// unnoticed there and shows up as an error at the Payload expansion.
struct globalChatDataItem;
using Prices = std::map<std::string, std::string, std::less<>>;  ///< by product

/// What travels on the bus between rooms: number, name, what it carries, and who says it: when, or what the value is.
/// Numbers and names are shared with the data packs and their scripts: never renumber.
///
/// `Tell(eMsg::eFreshCards, card)` says one, `Read<eMsg::eFreshCards>(extra)` reads what came with it; the compiler
/// holds both to the row. After "std::optional" it may also come alone. Types are only named here: add a new one above.
// clang-format off
#define CR_MESSAGES(M) \
    /* The offline table of gin: from one of its parts to another, never to everyone. */                               \
    M(0, eNone, void, "no message")                                                                                    \
    M(1, eCustomReady, void, "the table: deal")                                                                        \
    M(2, eReceCard, std::vector<VodiData>, "the server: a dealt hand")                                                 \
    M(3, eShowCard, void, "the server: the hand may be seen")                                                          \
    M(4, eFirstCard, int, "the server: this card lies on the pile")                                                    \
    M(5, eTurnSelf, void, "the server: it is the player's turn")                                                       \
    M(6, eTurnOther, void, "the server: it is the rival's turn")                                                       \
    M(7, eGetCard, int, "a player: draws (0) or takes the pile's top (1); the server: the card he got")                \
    M(8, ePlayCard, int, "a player: throws this card")                                                                 \
    M(9, eChangeCard, ChangeCard, "the player: a card to another place in the hand")                                   \
    M(10, eShowGen, void, "the hand: it is gin")                                                                       \
    M(11, eShowKike, void, "the hand: it may knock")                                                                   \
    M(12, eHideGenAKike, void, "the hand: neither gin nor a knock")                                                    \
    M(13, e777Click, void, "a button: order the hand by ranks")                                                        \
    M(14, e123Click, void, "a button: order the hand by suits")                                                        \
    M(15, eAutoClick, void, "a button: order the hand by melds")                                                       \
    M(16, eForcePlayCard, int, "the server: the time is up, this card is thrown")                                      \
    M(17, eGen, OfflineResult, "a player: gin")                                                                        \
    M(18, eKike, OfflineResult, "a player: a knock")                                                                   \
    M(19, eJieSuan, void, "the server: the stock is empty, nobody has won")                                            \
    M(20, eRemoveCard, int, "the result: this card is not one of the hand")                                            \
    /* The tables, above all those of 13-card rummy and gin */                                                         \
    M(21, eNotifyGameBegin, void, "rummy: the seats are taken, a round begins soon")                                   \
    M(1000, eNew, void, "nobody")                                                                                      \
    M(1001, eFreshPlayer, std::optional<std::string_view>, "a table: its seats have changed; whose, if only one's")    \
    M(1002, ePlayerInto, gin::game::RivalEnter, "nobody today: who has come to the table")                             \
    M(1003, eGin10GameBegin, void, "gin: the next round is dealt")                                                     \
    M(1004, eGameViewClose, void, "a table's view, when it closes")                                                    \
    M(1005, eInitCards, void, "nobody")                                                                                \
    M(1006, eFreshTurn, void, "a table: the turn has changed")                                                         \
    M(1007, eRstHead, void, "nobody")                                                                                  \
    M(1008, eRivalDisCard, void, "rummy: someone else has thrown a card")                                              \
    M(1009, eRivalPickCard, std::optional<int>, "rummy: a rival draws; Rummy 500: his seat, or -1 from the pile")      \
    M(1010, eDiscardCard, void, "rummy: the server has taken the own discard")                                         \
    M(1011, eDiscardAni, void, "rummy: the own discard flies to the pile")                                             \
    M(1012, ePickCardClick, int, "rummy: the stock (0) or the pile (1) was touched")                                   \
    M(1013, ePickCard, void, "rummy: the card just drawn comes into the hand")                                         \
    M(1014, eThrowCardClick, void, "rummy: the selected card is to be thrown")                                         \
    M(1015, eForceDiscard, void, "rummy: the server has thrown a card for the player")                                 \
    M(1016, eDeclaringTime, void, "13 cards: all may lay out their hands now")                                         \
    M(1017, eGameDeclarCallBack, void, "13 cards, gin: the own declaration is answered")                               \
    M(1018, eFreshCards, std::optional<int>, "rummy: the own hand has changed; the card just picked, if any")          \
    M(1019, eDiscardCardFreshEnd, void, "rummy: the hand is counted anew after a discard")                             \
    M(1020, eShowGinKnock, bool, "rummy: whether the hand can be declared now")                                        \
    M(1021, eClickExitGame, void, "rummy: the way out was touched")                                                    \
    M(1022, eRivalDeclared, std::string_view, "13 cards: who has declared")                                            \
    M(1023, eRivalDeclaredShowChipDown, std::string_view, "13 cards: the same, when his points are to be seen")        \
    M(1024, eCardExchange, void, "nobody")                                                                             \
    M(1025, eFreshGroupResult, void, "rummy: the bars below the melds are new")                                        \
    M(1026, eFreshAllDropCard, void, "13 cards: what was thrown so far has come")                                      \
    M(1027, ePlayerDroped, std::string_view, "13 cards: who has given up the round")                                   \
    M(1028, eDrop, void, "13 cards: the server has taken the own drop")                                                \
    M(1029, ePlayCardStage, void, "rummy: the cards are dealt, play begins")                                           \
    M(1030, eUpdateCardSequence, std::vector<GinVodiData>, "rummy: the order in which the server keeps the own hand")  \
    M(1031, eThrowCardEffect, void, "rummy: someone lays the card that ends the round")                                \
    M(1032, eFreshGameChat, void, "a table: a line was added to its chat")                                             \
    M(1033, eShowGameChatPop, gin::game::RoomChat, "a table: a line for the bubble at a seat")                         \
    M(1034, eGameChatInput, void, "the chat: its red point has changed")                                               \
    M(1035, eClearGameChat, void, "the table's chat: it was read")                                                     \
    M(1036, eGameEmoji, gin::game::DynamicChat, "a table: a face that someone sends")                                  \
    M(1037, eObserver, void, "a table: the player watches, or no longer does")                                         \
    M(1038, eGameOverCallback, void, "13 cards: the round is over")                                                    \
    M(1039, ePlayerLevelGame, std::string_view, "a table: who has left it")                                            \
    M(1040, eRefOlRewardBtnState, void, "the rewards: the one for time played has changed")                            \
    M(1041, eEnterGameStageEnd, void, "rummy: the way to the table is over")                                           \
    M(1042, eSplitViewEnd, void, "rummy: the view lies on the table")                                                  \
    M(1043, eGameViewCreate, void, "a table's view, when it is there")                                                 \
    M(1044, eRefreshHeadInfo, void, "the lobby: the player's name, head, money or level has changed")                  \
    M(1045, eBucklePoolGold, void, "13 cards: the stakes go into the pot")                                             \
    M(1046, eBuyGoldSuc, void, "the lobby, rummy: gold was bought, or given at the table")                             \
    /* Friends, chats, mail, rewards, lessons */                                                                       \
    M(1047, eRefreshFriendListWhenDelete, std::string_view, "the lobby: who is no friend any more")                    \
    M(1048, eRefreshFriendListWhenAdd, gin::role::FriendList, "the lobby: a new friend")                               \
    M(1049, eRefreshBlackListWhenAdd, gin::role::ResultBlackList, "the lobby: who is blocked now")                     \
    M(1050, eRefreshLobbyFriendFunctionRedPoint, void, "the lobby: the list of friends has changed")                   \
    M(1051, eRefreshOnlineAndOutLine, gin::role::RetFriendOnLine, "the lobby: a friend has come or gone")              \
    M(1052, eReceiveFriendChatMsg, void, "nobody")                                                                     \
    M(1053, eRefreshLobbyMailFunctionRedPoint, void, "the lobby, the mail box: its red point has changed")             \
    M(1054, eUpdateFriendRedPoint, bool, "the lobby: whether friends have sent something")                             \
    M(1055, eRefreshMailCollectCoins, void, "the lobby: gifts from friends have come")                                 \
    M(1056, eRefreshLobbyActivity, void, "the lobby: an event has begun or ended")                                     \
    M(1057, eRefreshTutorial, void, "a table: a lesson may go on")                                                     \
    M(1058, eGetGameViewIns, UIBase, "a table in a lesson: its view")                                                  \
    M(1059, eGetTutorialViwIns, noviceGuide_view, "the lessons: the view that lies over the table")                    \
    M(1060, eUpdateRewardsFromAds, void, "the lobby: the rewards for videos, for their page")                          \
    M(1061, eUpdateLobbyRewardsFromAds, void, "the lobby: the same, for its own button")                               \
    M(1062, eRefreshTutorialArrowWhenGroupCards, Node, "a table in a lesson: the card that was touched")               \
    M(1063, eTutorialTriggerFromLocal, void, "a table in a lesson: the round is over")                                 \
    M(1064, eTutorialTriggerToLocal, void, "the lessons: the table may show its result")                               \
    M(1065, eGetBuyedEmojiInfo, void, "the lobby: which moving faces the player has")                                  \
    M(1066, eShowGinJiesuanResultView, void, "gin: the end of the whole game is to be shown")                          \
    M(1067, eOnUpgrade, void, "nobody")                                                                                \
    /* The lobby, its games, the log-in */                                                                             \
    M(1068, eGoToLobbyItem, PlayMethodType, "the news of a game: its tile was asked for")                              \
    M(1069, eRefDailyPrixInfo, void, "the lobby: the tournament's state has changed")                                  \
    M(1070, eRefTrusteeshipState, gin::game::S2CChangeTrusteeShip, "a table: for whom the server plays, or stops")     \
    M(1071, eRefGameChipsData, PlayMethodType, "the lobby: the stakes of this game have come")                         \
    M(1072, eAndroidBack, void, "the back key, to one listener after the other")                                       \
    M(1073, eUpdateResAndLoadRes, void, "the start: all packs are loaded")                                             \
    M(1074, eEnterLobby, void, "a table: it was left")                                                                 \
    M(1075, eReCallPlayNow, bool, "an offered lesson was answered: whether to play at once")                           \
    M(1076, eMalayRyPlayNow, void, "scripts: into Malay rummy")                                                        \
    M(1077, eHttpSendTimeOut, eMsgId, "the log-in server hasn't answered this request")                                \
    M(1078, eLoginHideClose, void, "scripts: the log-in's cover may go")                                               \
    M(1079, eGoogleLogin, std::string_view, "the phone: what its log-in has answered")                                 \
    M(1080, eLoginOut, void, "the log-in: the player logs out")                                                        \
    M(1081, eEnterLobbyFail, void, "the log-in: the lobby's server can't be reached")                                  \
    M(1082, eFreshStore, Prices, "the phone's store: what the goods cost")                                             \
    M(1083, eFaceBookFriends, std::vector<std::string>, "the log-in: the player's friends elsewhere")                  \
    M(1084, eLoginSuc, void, "the lobby: the player is logged in")                                                     \
    M(1085, eRefreshGameViewDialTaskState, void, "nobody")                                                             \
    /* The tables again */                                                                                             \
    M(1086, eCalcedGin13Groups, void, "13 cards: the hand's melds are found")                                          \
    M(1087, eCalcedGin10Groups, void, "gin: the hand's melds are found")                                               \
    M(1088, eHideObjective, void, "scripts: the objectives may go")                                                    \
    M(1089, eTurnTimeWarn, void, "a table: little time is left for the turn")                                          \
    M(1090, eJiesuanViewOpen, void, "rummy: the result opens")                                                         \
    M(1091, eStartGame, void, "13 cards: the cards have come")                                                         \
    M(1092, eEndGame, void, "nobody")                                                                                  \
    M(1093, eUIBacking, bool, "the lessons: whether all but the pointed-out is dark")                                  \
    M(1094, eLobbyReconnect, void, "the lobby: its link is back")                                                      \
    M(1095, eRebuildGameBegin, void, "a table: the round is told again from here")                                     \
    M(1096, eRebuildGameEnd, void, "a table: up to here")                                                              \
    M(1097, eRadioTableMsg, globalChatDataItem, "a table: a line of its chat, for the lobby's")                        \
    M(1098, eRefreshLobbyChat, void, "the lobby: a new line in its chat, or all are read")                             \
    M(1099, eRefreshTableChat, void, "the lobby: a new line from the table")                                           \
    M(1100, eRefreshLobbyChatTips, globalChatDataItem, "the lobby: the newest line of its chat")                       \
    M(1101, eRefreshLobbyItemBetInfo, void, "the lobby: the player's money allows other stakes")                       \
    M(1102, eLobbyCreate, void, "the lobby's view, when it is there")                                                  \
    M(1103, eNetQuality, void, "a link: it has become better or worse")                                                \
    M(1104, eChargeSuc, void, "the phone's store: a purchase is paid")                                                 \
    /* The tables that are built from systems */                                                                       \
    M(1105, ePlayStage, int, "a table: the stage to go to; each game numbers its own")                                 \
    M(1106, eHeadCreateDown, void, "a table: its players' heads are there")                                            \
    M(1107, eHeadFreshDown, void, "nobody")                                                                            \
    M(1108, eGameOver, void, "a table: it is over, its systems end")                                                   \
    M(1109, eQuitGame, void, "nobody")                                                                                 \
    M(1110, eTP1DiscardPack, void, "Teen Patti: the player packs")                                                     \
    M(1111, eTP2DiscardPack, void, "Teen Patti: someone has packed")                                                   \
    M(1112, eTP1SeeCard, void, "Teen Patti: the player looks at his cards")                                            \
    M(1113, eTP2SeeCard, void, "Teen Patti: someone has looked")                                                       \
    M(1114, eTP1MakeBet, void, "Teen Patti: the player bets")                                                          \
    M(1115, eTP2MakeBet, void, "Teen Patti: someone has bet")                                                          \
    M(1116, eTP1ThanCard, void, "nobody")                                                                              \
    M(1117, eTP2ThanCard, void, "nobody")                                                                              \
    M(1118, eTPSetYouThanCard, void, "Teen Patti: the player is asked for a side show")                                \
    M(1119, eTPAffirmThanCard, bool, "Teen Patti: whether he agrees")                                                  \
    M(1120, eTPClickThanCardAffirm, void, "Teen Patti: the player has asked for a side show")                          \
    M(1121, eTPRefOpBtnState, void, "Teen Patti: the buttons may have changed")                                        \
    M(1122, eFreshUI, std::optional<int>, "a table: has changed; which part, if only one; each game numbers its own")  \
    M(1123, eForceFreshUI, int, "Teen Patti: this part is to be shown at once")                                        \
    M(1124, eTPThanCardClick, void, "Teen Patti: the side show was touched")                                           \
    M(1125, eTPOpBet, void, "Teen Patti: the bet was raised or lowered")                                               \
    M(1126, eTPSingleGameEnd, void, "Teen Patti: the round is over")                                                   \
    M(1127, eFreshHeadTime, void, "nobody")                                                                            \
    M(1128, eFreshHeadResult, ResuitFreshType, "Teen Patti: the winner or the loser of a show is to be marked")        \
    M(1129, eFreshHeadThanDecisions, ResuitFreshType, "Teen Patti: a side show is accepted (LastWin) or not")          \
    M(1130, eFreshHeadThanThink, void, "Teen Patti: someone thinks about a side show")                                 \
    M(1131, eClearOldData, void, "nobody")                                                                             \
    M(1132, eSwitchTable, void, "a table: the player wants another one")                                               \
    M(1133, eGameBegin, void, "a table: a round begins")                                                               \
    M(1134, eGameEnter, void, "a table: the player has a seat")                                                        \
    M(1135, eGameChat, gin::game::RoomChat, "the chat: a line of the player's, for the table")                         \
    M(1136, eFreshHandCardsTip, void, "nobody")                                                                        \
    M(1137, eR500CloseDiscardPileView, void, "nobody")                                                                 \
    M(1138, eR500OpenDiscardPileView, void, "nobody")                                                                  \
    M(1139, eAddDeskGroup, void, "nobody")                                                                             \
    M(1140, eClearDeskGroups, void, "nobody")                                                                          \
    M(1141, eGameNetMsgSend, NetMsg, "nobody today: what the table's link is to send")                                 \
    M(1142, eHintBtnActive, void, "nobody")                                                                            \
    M(1143, eHintCalcBegin, void, "nobody")                                                                            \
    M(1144, eHintCalcEnd, void, "nobody")                                                                              \
    M(1145, eR500GainDiscardReset, void, "nobody")                                                                     \
    M(1146, eR500GainDiscardSel, void, "nobody")                                                                       \
    M(1147, eHandCardsTipsCalc, void, "nobody")                                                                        \
    M(1148, eDiscardTip, void, "nobody")                                                                               \
    M(1149, eTableHintBlink, void, "nobody")                                                                           \
    M(1150, eNotifySelectGroup, void, "nobody")                                                                        \
    M(1151, eCheckJokerFixCard, void, "nobody")                                                                        \
    M(1152, eNoticeJokerResult, void, "nobody")                                                                        \
    M(1153, eTableShowFresh, MeldNews, "Rummy 500, Malay rummy: a meld was laid or has grown")                         \
    M(1154, eR500MakeDiscard, void, "nobody")                                                                          \
    M(1155, eR500SendDiscard, void, "nobody")                                                                          \
    M(1156, eOpenJokerSelectUi, void, "nobody")                                                                        \
    M(1157, eCloseJokerSelectUi, void, "nobody")                                                                       \
    M(1158, eDisCardsAdd, void, "nobody")                                                                              \
    M(1159, eSelfPickCard, void, "Rummy 500: the server has given the drawn card")                                     \
    M(1160, eRY500SingleGameEnd, void, "nobody")                                                                       \
    M(1161, eRebuildDelay, void, "Rummy 500, Malay rummy: the round was told again, show it")                          \
    M(1162, eR500RefGold, void, "nobody")                                                                              \
    M(1163, eNextNewGame, void, "Rummy 500: the next round is near")                                                   \
    M(1164, eR500SendDetail, void, "Rummy 500: the points of all rounds are wanted")                                   \
    M(1165, eR500ReapDetail, gin::game::Rummy500ScoreList, "Rummy 500: here they are")                                 \
    M(1166, eR500jiesuan, void, "Rummy 500: the round's result has come")                                              \
    M(1167, eRy500SortBtnShow, void, "nobody")                                                                         \
    M(1168, eThrowHintCalcBegin, void, "nobody")                                                                       \
    M(1169, eThrowHintCalcEnd, void, "nobody")                                                                         \
    M(1170, eThrowHintSelect, void, "nobody")                                                                          \
    M(1171, eRummy500DealingCardsFinish, void, "Rummy 500: the cards are dealt")                                       \
    M(1172, eRy500HandCardTipFrmDisArea, void, "nobody")                                                               \
    M(1173, eRy500HandCardTipFrmDisAreaNetMsg, void, "nobody")                                                         \
    M(1174, eRummy500RemoteAi, void, "nobody")                                                                         \
    M(1175, eLobbyViewShow, void, "the lobby's view, whenever it is seen again")                                       \
    M(1176, eRBFreshGolds, void, "red versus black: bets were placed")                                                 \
    M(1177, eRBShowGolds, RBThrow, "red versus black: a chip that flies at once")                                      \
    M(1178, eRBBeginAniDown, void, "red versus black: the cards lie, bets may begin")                                  \
    M(1179, eRBSettlement, void, "red versus black: the result has come")                                              \
    M(1180, eRBConnectShow, void, "nobody")                                                                            \
    M(1181, eRBShowWinGolds, void, "red versus black: the wins are paid")                                              \
    M(1182, eRBEachBet, void, "red versus black: which side has the most bets")                                        \
    M(1183, eRBPlayerListBack, void, "red versus black: who else plays has come")                                      \
    M(1184, eAdLoadDown, void, "the videos: one is ready, or no longer is")                                            \
    M(1185, eLobbyChatIconShow, void, "the lobby's chat: it has closed")                                               \
    M(1186, eFreshRedPoint, void, "the lobby, the season: a red point has changed")                                    \
    M(1187, eDealingBegin, void, "Malay rummy: the cards are being dealt")                                             \
    M(1188, eDealingEnd, void, "Malay rummy: they are dealt")                                                          \
    M(1189, eFreshTipWhenHasSelCard, void, "nobody")                                                                   \
    M(1190, eFreshStoreWhenRechargeGold, int64_t, "the lobby: so much gold was bought")                                \
    M(1191, eFreshStoreWhenRechargeGem, int64_t, "the lobby: so many gems were bought")                                \
    M(1192, eMalayRyHandCardsAndBtnsDisable, void, "Malay rummy: the player is out of the round")                      \
    M(1193, eMalayRyOutLine, void, "nobody")                                                                           \
    M(1194, eMalayRyCloseDownPage, void, "Malay rummy: the result comes, all else closes")                             \
    M(1195, eMalayRyLiuJu, void, "nobody")                                                                             \
    M(1196, eLobbyFreshGoldToGemCool, void, "the store: when gold may be changed again")
// clang-format on

#define CR_ROW(number, name, carries, said) name = number,
// Each row becomes "name = number,", from "eNone = 0," to "eLobbyFreshGoldToGemCool = 1196,"; the
// comma after the last is legal. As every number is written out, a row can be added or moved
// without shifting the others. The numbers jump from 21 to 1000, so they don't suit as indices
// into a packed array, and a cast from int can give a value that has no name. Two rows with the
// same number would pass here, since enumerators may share a value; they are stopped only at the
// Payload expansion.
enum class eMsg : int { CR_MESSAGES(CR_ROW) };
#undef CR_ROW

/// What an id carries.
template <eMsg id>
struct Payload;
// Turns the type column into something the compiler can look up: Payload<eMsg::eGetCard>::Type is
// int, Payload<eMsg::eFreshPlayer>::Type is std::optional<std::string_view>. For a message that
// carries nothing it is void, of which no variable can be made, so templates must treat that case
// apart. The general template above has no body on purpose: for an id without a row, such as 22,
// asking for Type fails to compile instead of yielding a wrong type. The text column is dropped
// here as well.
#define CR_ROW(number, name, carries, said) \
    template <>                             \
    struct Payload<eMsg::name> {            \
        using Type = carries;               \
    };
// Has to come after eMsg and the general template, both of which it names, and before any code
// that asks for a Type. No semicolon follows because each row brings its own. The expansion also
// guards the numbers: if a new row took 1196 again, both names would stand for the same value, the
// same specialization would be defined twice, and the build would stop. Since these are class
// definitions, and the same in each file, including the header in many places is no clash for the
// linker.
CR_MESSAGES(CR_ROW)
#undef CR_ROW

/// The value with this name, or eNone.
eMsg MsgByName(std::string_view name);

}  // namespace cr
