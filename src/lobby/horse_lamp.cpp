/*
 * Runs the server's broadcasts across a strip, one line at a time. New lines first wait in the
 * lobby's mHorseLampCons, where they can stay while there is no strip; horseLamp_view::Open moves
 * them to the view's own queue. From then on OnUpdate does the work frame by frame: it hides the
 * strip while something else needs the player's eyes, places and moves the first line, and drops
 * it when it has passed. The strip begins invisible and becomes so again when the queue is empty.
 */
#include "lobby/horse_lamp.h"

#include <algorithm>

#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/text.h"
#include "lobby/game_lobby.h"

namespace cr {

const ViewNodes<horseLamp_view::Nodes> horseLamp_view::kNodes("horseLamp_view",
                                                              {{"rect_tr", &Nodes::strip},
                                                               {"rect_tr/mask_tr", &Nodes::window},
                                                               {"rect_tr/mask_tr/content_txt", &Nodes::line}});

void HorseLampTips::Open(std::string line) {
    GameLobby::Instance()->mHorseLampCons.push_back(std::move(line));
    // The line is already stored, so without a strip nothing is lost: it is taken in at the next
    // Open that finds a view.
    if (auto* strip = dynamic_cast<horseLamp_view*>(UIManager::Instance()->GetHorseView())) strip->Open();
}

static std::vector<Ref<Node>> sShown;

void HorseLampTips::WaitWhileShown(Node* result) {
    // Results that are gone are dropped at each call, which keeps the list from growing with every
    // round.
    std::erase_if(sShown, [](auto& n) { return !n; });
    sShown.push_back(result);
}

/// A panel lies over the lobby or the table, or has taken its place.
static bool IsCovered() {
    const auto isShown = [](Node* n) {
        auto* view = n->IsActive() ? n->Get<UIBase>() : nullptr;
        return view && view->GetViewType() == ViewType::Normal;
    };
    Node* root = UIManager::Instance()->UiParent();
    Node* lobby = GameLobby::InGame() ? nullptr : root->Find("lobby_view_v2");
    // The lobby or the table is itself one Normal view, so a count of 1 is the usual state and 2
    // means that a panel lies over it.
    return (lobby && !lobby->IsActive()) || std::ranges::count_if(root->GetChildren(), isShown) > 1;
}

/// At a table a notice comes down where the line runs, and is shorter.
static bool IsToWait() {
    return UIManager::Instance()->HasWindow() || IsCovered() || (GameLobby::InGame() && TipsMessage::IsShown()) ||
           std::ranges::any_of(sShown, [](auto& n) { return n && n->IsActive(); });
}

void horseLamp_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    mNodes = kNodes.Find(GetNode());
    GetNode()->Get<Canvas>()->SetOrder(static_cast<int>(ViewType::Pop));  // whatever else pops up stands before it
    // Needs mNodes, so it comes after the search for the nodes.
    EndAni();
}

void horseLamp_view::Open() {
    auto& waiting = GameLobby::Instance()->mHorseLampCons;
    if (waiting.empty()) return;
    isBegin = true;
    constexpr size_t kMostLines = 1000;  // the server may ask for any number
    // Lines beyond the limit are dropped, since the waiting list is cleared below: with 998 in the
    // queue and 5 waiting, 2 are taken.
    for (std::string& line : waiting)
        if (mHorseQueue.size() < kMostLines) mHorseQueue.push_back(std::move(line));
    waiting.clear();
}

void horseLamp_view::EndAni() {
    isBegin = false;
    Show(false);
}

void horseLamp_view::Show(bool on) {
    mNodes.strip->GetOrAdd<OpacityGroup>()->SetAlpha(on ? 1 : 0);
}

/// Also of a line that begins with a Latin name.
static bool HasArabicLetters(const std::string& line) {
    // In UTF-8 the letters U+0600 to U+06FF begin with a byte from D8 to DB. Bytes that continue a
    // letter lie between 80 and BF, so other scripts do not match by accident.
    return std::ranges::any_of(line, [](unsigned char c) { return c >= 0xD8 && c <= 0xDB; });
}

struct horseLamp_view::Space {
    const char* view;
    Vec2 at;
    float width = 630;
};

/// Where nothing else stands that the player needs.
const horseLamp_view::Space* horseLamp_view::FindSpace() const {
    static constexpr Space kLobby{"", {0, -104}}, kTable{"", {82, -10}},
        kTables[] = {{"malayRy_view", {-280, -20}, 290},  // a head is in the middle
                     {"rummy500_view", {-280, -20}, 290},
                     {"red_black_view", {0, 0}, 766}};
    if (!GameLobby::InGame()) return &kLobby;
    // The table's view is looked up by name beside the strip, and the first match wins. The
    // results point into static storage, so OnUpdate can compare them by address to notice a
    // change of place.
    auto* own = std::ranges::find_if(kTables, [&](auto& t) { return GetNode()->GetParent()->Find(t.view); });
    return own == std::end(kTables) ? &kTable : own;
}

void horseLamp_view::Begin(const std::string& line) {
    constexpr const char* kFromRight = "\u200F";
    mSpace = FindSpace();
    Node* strip = mNodes.strip.Get();
    strip->SetAnchoredPosition(mSpace->at);
    strip->SetSize({mSpace->width, strip->GetSize().y});
    Text* text = mNodes.line.Get();
    mIsFromLeft = HasArabicLetters(line);
    // The right-to-left mark sets the direction of the whole line, even where it begins with a
    // Latin name. It must be in the text before the width is measured.
    text->SetText((mIsFromLeft ? kFromRight : "") + line);
    const float width = text->GetPreferred().x;
    text->GetNode()->SetSize({width, text->GetNode()->GetSize().y});
    // The line has passed when its own width and the window's are both behind it: 500 and 400 make
    // 900, ten seconds at 90 a second.
    mWay = width + mNodes.window->GetSize().x;
    mIsStarted = true;
    Place(0);
}

/// A line is read from its beginning, so that comes first.
void horseLamp_view::Place(float run) {
    mRun = run;
    // With a way of 900, an ordinary line moves from 0 to -900, and a right-to-left one from -900
    // to 0.
    mNodes.line->GetNode()->SetAnchoredPosition({mIsFromLeft ? run - mWay : -run, 0});
}

void horseLamp_view::OnUpdate() {
    constexpr float kSpeed = 90;  // a second
    if (!isBegin) return;
    const bool isToWait = IsToWait();
    Show(!isToWait);
    // mRun stays as it is, so after the wait the line goes on from where it was hidden.
    if (isToWait) return;
    // front() needs a line in the queue. isBegin guarantees one: Open sets it only when there are
    // lines, and EndAni clears it when the last is gone.
    if (!mIsStarted || mSpace != FindSpace()) return Begin(mHorseQueue.front());
    if (mRun < mWay) return Place(mRun + kSpeed * static_cast<float>(Engine::Get().GetDeltaTime()));
    // Makes the next frame begin the following line, with its own width and direction.
    mIsStarted = false;
    mHorseQueue.pop_front();
    if (mHorseQueue.empty()) EndAni();
}

}  // namespace cr
