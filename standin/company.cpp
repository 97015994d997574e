#include "standin/company.h"

#include <algorithm>
#include <ctime>

#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "standin/lobby_server.h"

namespace cr::standin {
namespace {

constexpr int kFirstRegular = 900'001;  // far from those who have accounts
constexpr const char* kRegulars[] = {"Asha", "Bilal", "Chitra", "Daniyal", "Esha", "Faisal", "Gauri", "Harish"};
constexpr const char* kWelcomeMail = "welcome mail";
constexpr int kWelcomeGold = 500;
constexpr int kMostPlayers = 100;  // that are looked at for a list

Players::Info MakeRegular(int i) {
    Players::Info info;
    info.set_roleid(std::to_string(kFirstRegular + i));
    info.set_gold(5'000'000);
    info.set_gem(50'000);
    info.set_prixscore(4'000 + 1'700 * i);
    info.set_exp(900 * (i + 1) * (i + 1));
    info.set_win(240 - 17 * i);
    info.set_lost(130 + 21 * i);
    info.set_winmax(90'000 - 8'000 * i);
    auto& head = *info.mutable_headinfo();
    head.set_name(kRegulars[i]);
    head.set_icon(i % Players::kHeads);
    head.set_avator("");
    return info;
}

bool IsRegular(const std::string& role) {
    return role >= std::to_string(kFirstRegular) &&
           role < std::to_string(kFirstRegular + static_cast<int>(std::size(kRegulars)));
}

/// In tenths of a percent.
int WinRate(const Players::Info& p) {
    return p.win() + p.lost() ? static_cast<int>(int64_t{1000} * p.win() / (p.win() + p.lost())) : 0;
}

}  // namespace

Company::Company(Host& host, LobbyServer& lobby, Players& players, Tables& tables)
    : mHost(host), mLobby(lobby), mPlayers(players), mTables(tables) {
    for (int i = 0; i < static_cast<int>(std::size(kRegulars)); ++i) mRegulars.push_back(MakeRegular(i));
    AddFriends();
    AddChat();
    AddMail();
    AddRankings();
    AddInvitations();
    Gossip();
}

std::optional<Players::Info> Company::Find(const std::string& role) const {
    auto regular = std::ranges::find(mRegulars, role, &Players::Info::roleid);
    return regular == mRegulars.end() ? mPlayers.Find(role) : *regular;
}

std::vector<Players::Info> Company::GetOthers(const std::string& role) const {
    std::vector<Players::Info> all = mPlayers.GetNewest(kMostPlayers);
    std::erase_if(all, [&](auto& p) { return p.roleid() == role; });
    std::ranges::stable_partition(all, [&](auto& p) { return mLobby.IsHere(p.roleid()); });
    all.insert(all.end(), mRegulars.begin(), mRegulars.end());
    return all;
}

gin::role::FriendList Company::MakeFriend(const Players::Info& info) const {
    gin::role::FriendList f;
    f.set_role(info.roleid());
    *f.mutable_headinfo() = info.headinfo();
    f.set_exp(static_cast<int32_t>(info.exp()));
    f.set_gold(info.gold());
    f.set_isonline(IsRegular(info.roleid()) || mLobby.IsHere(info.roleid()) ? 0 : 1);
    if (auto place = mTables.FindPlace(info.roleid())) f.set_roomnum(static_cast<int32_t>(place->id));
    return f;
}

void Company::Welcome(const std::string& role) {
    gin::role::RetFriendList friends;
    for (auto& other : GetOthers(role)) *friends.add_data() = MakeFriend(other);
    mLobby.Send(role, eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    TellOthers(role, true);

    if (mPlayers.GetNote(role, kWelcomeMail).empty()) {
        gin::role::SetCollectMail mails;
        auto& mail = *mails.add_data();
        mail.set_id(1);
        mail.mutable_annexs()->set_fomattext(
            fmt::format("4#*{}##0#*Welcome##A little something for your first table.", kWelcomeGold));
        mail.mutable_annexs()->set_times(std::time(nullptr));
        mLobby.Send(role, eMsgId::CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    }

    gin::role::S2CChatList chat;
    for (auto& line : mChat) *chat.add_chats() = line;
    mLobby.Send(role, eMsgId::CMD_S2C_ROLE_CHAT_LIST, chat);
}

void Company::Farewell(const std::string& role) {
    TellOthers(role, false);
}

void Company::TellOthers(const std::string& role, bool isHere) {
    gin::role::RetFriendOnLine news;
    news.set_role(role);
    news.set_success(isHere);
    mLobby.SendAll(eMsgId::CMD_S2C_ROLE_RET_FRIEND_ONLINE, news, role);
}

void Company::AddFriends() {
    mLobby.On<gin::role::GetRoleInfo>(
        eMsgId::CMD_C2S_ROLE_GET_ROLE_INFO, [this](auto&, auto& link, auto& ask, auto& request) {
            gin::role::RetRoleInfo answer;
            const auto player = Find(request.role());
            if (!player) return link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_ROLE_INFO, answer, eNotAllowed);
            auto& info = *answer.mutable_baseinfo();
            info.set_role(player->roleid());
            *info.mutable_headinfo() = player->headinfo();
            info.set_hig_win(player->winmax());
            info.set_win(player->win());
            info.set_lost(player->lost());
            info.set_exp(static_cast<int32_t>(player->exp()));
            info.set_gold(player->gold());
            info.set_gems(player->gem());
            info.set_area(player->area());
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_ROLE_INFO, answer);
        });
}

// --- Talk

void Company::AddChat() {
    auto say = [this](const Players::Info& who, const std::string& text, int color) {
        constexpr size_t kMostLines = 50;
        gin::role::S2CChat line;
        line.set_role_id(who.roleid());
        line.set_name(who.headinfo().name());
        line.set_messagecontext(text);
        line.set_messagetype(color);
        mChat.push_back(line);
        if (mChat.size() > kMostLines) mChat.pop_front();
        return line;
    };
    for (auto& [who, text] : {std::pair{3, "Good evening, everyone!"},
                              {0, "Two seats free at our table."},
                              {5, "Never throw a joker. Lesson learned."},
                              {2, "Who is up for a round of rummy?"}})
        say(mRegulars[who], text, 0);
    mLobby.On<gin::role::C2SChat>(eMsgId::CMD_C2S_ROLE_CHAT, [this, say](auto& role, auto&, auto&, auto& line) {
        constexpr size_t kLongest = 500;
        const auto player = mPlayers.Find(role);
        if (!player || line.messagecontext().empty() || line.messagecontext().size() > kLongest) return;
        mLobby.SendAll(eMsgId::CMD_S2C_ROLE_CHAT, say(*player, line.messagecontext(), line.messagetype()));
    });
}

/// Now and then, somebody's luck is worth a line on the marquee.
void Company::Gossip() {
    mHost.After(120, [this] {
        auto& winner = mRegulars[mGossip++ % mRegulars.size()];
        gin::role::BroadPramInfo news;
        news.add_para("LOBBY_MARQUEE_1");
        news.add_para(winner.headinfo().name());
        news.add_para(fmt::format("{},000", winner.winmax() / 1000));
        news.set_showtimes(1);
        mLobby.SendAll(eMsgId::CMD_S2C_ROLE_BROAD_REWARD_MESSAGE, news);
        Gossip();
    });
}

// --- Mail

/// One waits for every newcomer.
void Company::AddMail() {
    auto collect = [this](const std::string& role) {
        if (!mPlayers.GetNote(role, kWelcomeMail).empty()) return false;
        mPlayers.SetNote(role, kWelcomeMail, "collected");
        return mPlayers.Pay(role, kWelcomeGold);
    };
    mLobby.On<gin::role::GetColloeRewad>(eMsgId::CMD_C2S_ROLE_GET_DOLLOE_REWAD,
                                         [collect](auto& role, auto& link, auto& ask, auto& request) {
                                             gin::role::RetColloeRewad answer;
                                             answer.set_success(request.mailid() == 1 && collect(role));
                                             link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_DOLLOE_REWAD, answer);
                                         });
    mLobby.On(eMsgId::CMD_C2S_ROLE_GET_CLICK_COREWARD, [collect](auto& role, auto& link, auto& ask) {
        gin::role::RetClickCoreward answer;
        answer.set_success(collect(role));
        if (answer.success()) answer.set_chipreward(kWelcomeGold);
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_CLICK_COREWARD, answer);
    });
}

// --- Rankings

void Company::AddRankings() {
    constexpr size_t kShown = 20;
    mLobby.On<gin::role::QueryRankData>(eMsgId::CMD_C2S_ROLE_QUERY_RANK_INFO,
                                        [this](auto&, auto& link, auto& ask, auto& request) {
                                            auto all = GetOthers("");
                                            std::erase_if(all, [](auto& p) { return !p.win(); });
                                            std::ranges::stable_sort(all, std::greater(), WinRate);
                                            gin::role::WinRateRankItem answer;
                                            answer.set_respgametype(request.qureygametype());
                                            for (auto& player : all) {
                                                if (answer.winranklist_size() == kShown) break;
                                                auto& row = *answer.add_winranklist();
                                                row.set_rank(answer.winranklist_size());
                                                row.set_headicon(player.headinfo().icon());
                                                row.set_headavator(player.headinfo().avator());
                                                row.set_playername(player.headinfo().name());
                                                row.set_winrate(WinRate(player));
                                                row.set_area(player.area());
                                            }
                                            link->Answer(ask, eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO, answer);
                                        });
    mLobby.On<gin::role::PrixRankC2S>(eMsgId::CMD_C2S_ROLE_PRIX_RANK,
                                      [this](auto& role, auto& link, auto& ask, auto& request) {
                                          auto all = GetOthers("");
                                          std::erase_if(all, [](auto& p) { return !p.prixscore(); });
                                          std::ranges::stable_sort(all, std::greater(), &Players::Info::prixscore);
                                          gin::role::PrixRankS2C answer;
                                          answer.set_gametype(request.gametype());
                                          for (size_t i = 0; i < all.size(); ++i) {
                                              gin::role::PrixRankRecord row;
                                              row.set_role(all[i].roleid());
                                              row.set_name(all[i].headinfo().name());
                                              row.set_icon(all[i].headinfo().icon());
                                              row.set_avator(all[i].headinfo().avator());
                                              row.set_rankno(static_cast<int>(i) + 1);
                                              row.set_scores(all[i].prixscore());
                                              row.set_wintimes(all[i].win());
                                              row.set_totaltimes(all[i].win() + all[i].lost());
                                              if (i < kShown) *answer.add_toprank() = row;
                                              if (row.role() == role) *answer.mutable_myrank() = row;
                                          }
                                          link->Answer(ask, eMsgId::CMD_S2C_ROLE_PRIX_RANK, answer);
                                      });
}

// --- Private tables

void Company::AddInvitations() {
    mLobby.On<gin::role::PrivateGamePlayerReq>(
        eMsgId::CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, [this](auto& role, auto& link, auto& ask, auto&) {
            gin::role::PrivateGamePlayerResp answer;
            for (auto& other : GetOthers(role)) {
                if ((!IsRegular(other.roleid()) && !mLobby.IsHere(other.roleid())) || mTables.FindPlace(other.roleid()))
                    continue;
                auto& info = *answer.add_list()->mutable_baseinfo();
                info.set_role(other.roleid());
                *info.mutable_headinfo() = other.headinfo();
                info.set_exp(static_cast<int32_t>(other.exp()));
                info.set_gold(other.gold());
            }
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_PRIVATE_GAME_PLAYER, answer);
        });
    mLobby.On<gin::role::PrivateGameInvite>(
        eMsgId::CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, [this](auto& role, auto&, auto&, auto& ask) {
            const auto host = mPlayers.Find(role);
            const auto place = mTables.FindPlace(role);
            if (!host || !place || place->id != ask.game_id() || place->detail.host() != role) return;
            gin::role::PrivateGameInviteNotify invitation;
            invitation.set_game_id(place->id);
            *invitation.mutable_host_info() = *host;
            *invitation.mutable_game_detail() = mLobby.GetIndexed(*place);
            for (auto& guest : ask.friend_role_id()) {
                if (IsRegular(guest))
                    mTables.Invite(place->id, *Find(guest));
                else if (guest != role)
                    mLobby.Send(guest, eMsgId::CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, invitation);
            }
        });
}

}  // namespace cr::standin
