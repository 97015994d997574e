/*
 * Keeps accounts, money, table stakes, notes and login tokens in one SQLite database. A Query
 * binds values in order; Run steps it, reports failures and, when the disk refuses a write, frees
 * reserved room and may try once more. Pay rewrites the player's record, and PayFromPot joins the
 * stake to it inside Together, so both are kept or neither. Whoever was paid waits in mPaid until
 * no transaction is open. The constructor pays back stakes left from an earlier run.
 */
#include "standin/players.h"

#include <fcntl.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <sqlite3.h>
#include <unistd.h>

#include <cstring>
#include <limits>

#include "contracts/common.pb.h"
#include "standin/kit.h"

namespace cr::standin {
namespace {

constexpr int kFirstGold = 50'000, kFirstGems = 100;
constexpr int kSpareBytes = 1 << 20;

// Of a token only its digest is kept: who reads the file cannot log in with it.
constexpr const char* kTables =
    "CREATE TABLE IF NOT EXISTS players (role INTEGER PRIMARY KEY AUTOINCREMENT, type INTEGER NOT NULL,"
    " account TEXT NOT NULL, info BLOB, UNIQUE (type, account));"
    "CREATE TABLE IF NOT EXISTS bound (type INTEGER NOT NULL, account TEXT NOT NULL, role INTEGER NOT NULL,"
    " PRIMARY KEY (type, account), UNIQUE (type, role)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS notes (role INTEGER NOT NULL, name TEXT NOT NULL, text BLOB, PRIMARY KEY (role, name))"
    " WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS tokens (digest BLOB PRIMARY KEY, role INTEGER NOT NULL, until INTEGER NOT NULL)"
    " WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS stakes (pot INTEGER NOT NULL, role INTEGER NOT NULL, kind INTEGER NOT NULL,"
    " money INTEGER NOT NULL, PRIMARY KEY (pot, role)) WITHOUT ROWID;"
    "INSERT INTO sqlite_sequence (name, seq) SELECT 'players', 100000"
    " WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'players');";

std::string Digest(std::string_view text) {
    std::string d(SHA256_DIGEST_LENGTH, 0);
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), reinterpret_cast<uint8_t*>(d.data()));
    return d;
}

/// False when the sum is below 0. What a purse cannot hold is lost.
bool Add(int64_t& sum, int64_t amount) {
    // An overflow leaves a wrapped value in sum, so the cap replaces it. 2,147,483,000 + 1,000
    // becomes 2,147,483,647 and succeeds; 500 - 600 leaves -100 and returns false.
    if (__builtin_add_overflow(sum, amount, &sum)) sum = std::numeric_limits<int32_t>::max();
    sum = std::min<int64_t>(sum, std::numeric_limits<int32_t>::max());
    return sum >= 0;
}

void SayCannotKeep(const std::string& file, const char* why) {
    std::fprintf(stderr, "standin: accounts and money cannot be kept in %s: %s\n", file.c_str(), why);
}

}  // namespace

int64_t GetMoney(const gin::common::PlayerInfo& player, eMoney kind) {
    return kind == eGold ? player.gold() : kind == eGems ? player.gem() : player.prixscore();
}

/// One statement; its texts are only ever values.
class Players::Query {
public:
    Query(sqlite3* db, const char* sql) : mFault(sqlite3_prepare_v2(db, sql, -1, &mStatement, nullptr)) {}
    ~Query() { sqlite3_finalize(mStatement); }
    Query(const Query&) = delete;

    Query& operator<<(int64_t value) {
        sqlite3_bind_int64(mStatement, ++mBound, value);
        return *this;
    }
    Query& operator<<(std::string_view text) {
        sqlite3_bind_text(mStatement, ++mBound, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
        return *this;
    }
    Query& Bytes(std::string_view bytes) {
        // SQLite copies the bytes here, because the argument may be gone before the statement
        // runs: in FindToken the digest is a temporary that dies before Next is called.
        sqlite3_bind_blob(mStatement, ++mBound, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT);
        return *this;
    }
    bool Next() { return sqlite3_step(mStatement) == SQLITE_ROW; }
    int Step() { return mFault ? mFault : sqlite3_step(mStatement); }
    // An integer column comes back as decimal text, so callers use std::stoll or keep role ids as
    // strings. The length is asked after the blob, since that conversion may change it; NULL and
    // empty both give an empty string.
    std::string Get(int column) const {
        auto* bytes = static_cast<const char*>(sqlite3_column_blob(mStatement, column));
        return bytes ? std::string(bytes, sqlite3_column_bytes(mStatement, column)) : std::string();
    }

private:
    // Must stay declared before mFault: members are initialised in this order, and mFault's
    // initialiser fills the statement. The other way round, nullptr would overwrite it.
    sqlite3_stmt* mStatement = nullptr;
    const int mFault;
    int mBound = 0;
};

Players::Players(const Host& host, const std::string& file) : mHost(host), mFile(file) {
    if (!file.empty()) {
        std::string name = file + ".XXXXXX";
        // The file loses its name at once, so its room returns to the disk when the descriptor is
        // closed, even by a crash. posix_fallocate returns its error instead of setting errno.
        mSpare = mkostemp(name.data(), O_CLOEXEC);
        const int fault = mSpare < 0 || unlink(name.c_str()) ? errno : posix_fallocate(mSpare, 0, kSpareBytes);
        if (fault) {
            SayCannotKeep(file, std::strerror(fault));
            return;
        }
    }
    const int fault = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &mDb);
    if (fault == SQLITE_OK) {
        sqlite3_busy_timeout(mDb, 5000);
        sqlite3_exec(mDb, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;", nullptr, nullptr, nullptr);
        if (sqlite3_exec(mDb, kTables, nullptr, nullptr, nullptr) == SQLITE_OK) {
            // Of tables that ended without a word.
            for (auto& [pot, role, kind, money] : GetStakes(0)) std::ignore = PayFromPot(pot, role, kind, money);
            // Stakes paid back above now stand at 0 and can go; one whose payment failed keeps its
            // sum for the next start.
            sqlite3_exec(mDb, "DELETE FROM stakes WHERE NOT money", nullptr, nullptr, nullptr);
            return;
        }
    }
    const int cause = sqlite3_system_errno(mDb);
    SayCannotKeep(file, cause && sqlite3_errcode(mDb) == SQLITE_IOERR ? std::strerror(cause) : sqlite3_errmsg(mDb));
    sqlite3_close(mDb);
    mDb = nullptr;
}

Players::~Players() {
    FreeSpare();
    sqlite3_close(mDb);
}

void Players::FreeSpare() {
    if (mSpare >= 0) close(std::exchange(mSpare, -1));
}

bool Players::Run(Query& query) {
    if (!mDb) return false;  // said why
    // Asked before the step, because a failed write can make SQLite roll back the whole
    // transaction and turn autocommit on again.
    const bool isAlone = sqlite3_get_autocommit(mDb);
    const int result = query.Step();
    if (result == SQLITE_DONE) return true;
    if (!mHasFailed) SayCannotKeep(mFile, sqlite3_errstr(result));
    const bool isDisk =
        result == SQLITE_FULL || result == SQLITE_IOERR || result == SQLITE_READONLY || result == SQLITE_CANTOPEN;
    // Other errors, such as a broken constraint, end here without setting mHasFailed; after the
    // first disk error, later ones end here too, so the room is freed and mOnCannotWrite called
    // just once.
    if (!isDisk || std::exchange(mHasFailed, true)) return false;
    FreeSpare();
    // One of several is not tried again: those before it may have been taken back.
    const bool done = isAlone && query.Step() == SQLITE_DONE;
    if (mOnCannotWrite) mOnCannotWrite();
    return done;
}

std::string Players::GetRole(int loginType, std::string_view account, std::string_view device) {
    constexpr int kGuest = 0;
    auto find = [&] {
        Query q(mDb,
                "SELECT role FROM players WHERE type = ?1 AND account = ?2"
                " UNION SELECT role FROM bound WHERE type = ?1 AND account = ?2");
        q << loginType << account;
        return q.Next() ? q.Get(0) : std::string();
    };
    std::string role = find();
    if (role.empty() && loginType != kGuest && !device.empty()) {
        // Nothing happens when the device has no guest, or another account of this kind is bound already.
        Run(Query(mDb,
                  "INSERT OR IGNORE INTO bound (type, account, role)"
                  " SELECT ?, ?, role FROM players WHERE type = ? AND account = ?")
            << loginType << account << kGuest << device);
        role = find();
    }
    if (role.empty()) {
        if (!Run(Query(mDb, "INSERT INTO players (type, account) VALUES (?, ?)") << loginType << account)) return {};
        role = find();
    }
    // A row just inserted has no info yet, and neither has one whose first Write failed; both get
    // their starting record below.
    if (Find(role)) return role;
    Info info;
    info.set_roleid(role);
    info.set_gold(kFirstGold);
    info.set_gem(kFirstGems);
    info.set_room_time(static_cast<int32_t>(mHost.GetDate() + 24 * 60 * 60));  // a day of private tables
    auto& head = *info.mutable_headinfo();
    // Ids start at 100001 because sqlite_sequence is seeded with 100000, so there are at least
    // four digits to take. Role 100001 becomes "Player 0001" with picture 100001 % 12 = 5.
    head.set_name("Player " + role.substr(role.size() - 4));
    head.set_icon(std::stoi(role) % kHeads);
    head.set_avator("");
    info.mutable_annexs()->set_ispush(true);
    return Write(info) ? role : std::string();
}

std::optional<Players::Info> Players::Find(std::string_view role) const {
    Query q(mDb, "SELECT info FROM players WHERE role = ?");
    q << role;
    Info info;
    // A NULL info parses as an empty message without error, so the check of roleid is what tells a
    // row without a record from a real player.
    if (!q.Next() || !info.ParsePartialFromString(q.Get(0)) || info.roleid().empty()) return {};
    return info;
}

std::vector<Players::Info> Players::GetNewest(int most) const {
    Query q(mDb, "SELECT info FROM players WHERE info IS NOT NULL ORDER BY role DESC LIMIT ?");
    q << most;
    std::vector<Info> all;
    while (q.Next())
        if (Info info; info.ParsePartialFromString(q.Get(0))) all.push_back(std::move(info));
    return all;
}

bool Players::Write(const Info& info) {
    return Run(Query(mDb, "UPDATE players SET info = ? WHERE role = ?").Bytes(info.SerializePartialAsString())
               << info.roleid());
}

void Players::Save(Info info) {
    // The caller's copy may be older than the last payment. If it says 500 gold and the account
    // now has 300, 300 is written.
    auto now = Find(info.roleid());
    if (!now) return;
    info.set_gold(now->gold());
    info.set_gem(now->gem());
    info.set_prixscore(now->prixscore());
    Write(info);
}

bool Players::Pay(std::string_view role, int64_t gold, int64_t gem, int64_t chips) {
    auto info = Find(role);
    if (!info) return false;
    int64_t newGold = info->gold(), newGem = info->gem(), newChips = info->prixscore();
    if (!Add(newGold, gold) || !Add(newGem, gem) || !Add(newChips, chips)) return false;
    // Held gold limits withdrawals of gold, not of gems or chips. With 1,000 gold and 600 held,
    // -400 passes and -401 does not; Purse::Pay lifts its hold first to pay from the table.
    if (const auto held = mHeld.find(role); gold < 0 && held != mHeld.end() && newGold < held->second) return false;
    info->set_gold(static_cast<int32_t>(newGold));
    info->set_gem(static_cast<int32_t>(newGem));
    if (chips) info->set_prixscore(static_cast<int32_t>(newChips));
    if (!Write(*info)) return false;
    mPaid.insert(info->roleid());
    TellPaid();
    return true;
}

/// Of several payments together, only when all are written.
void Players::TellPaid() {
    if (!sqlite3_get_autocommit(mDb)) return;
    // Emptying the set first lets a listener pay again without disturbing this loop. A role paid
    // several times is told once, with the balance as it stands now.
    for (auto& role : std::exchange(mPaid, {}))
        if (const auto info = Find(role); info && mOnPaid) mOnPaid(*info);
}

// The stake is what this player would get back. Paying in 300 is money = -300 and stores 300; a
// later 100 from the pot leaves 200, and winning 500 then brings it to 0, not below.
bool Players::PayFromPot(int64_t pot, std::string_view role, eMoney kind, int64_t money) {
    auto part = [&](eMoney k) { return kind == k ? money : 0; };
    return Together([&] {
        return Pay(role, part(eGold), part(eGems), part(eChips)) &&
               Run(Query(mDb,
                         "INSERT INTO stakes (pot, role, kind, money) VALUES (?1, ?2, ?3, MAX(0, -?4))"
                         " ON CONFLICT DO UPDATE SET money = MAX(0, money - ?4)")
                   << pot << role << kind << money);
    });
}

std::vector<Players::Stake> Players::GetStakes(int64_t pot) const {
    // Pot 0 matches the stakes of all pots, and rows at 0 are left out. The rows are gathered
    // before returning, so callers can write while going through them.
    Query q(mDb, "SELECT pot, role, kind, money FROM stakes WHERE money AND ?1 IN (0, pot)");
    q << pot;
    std::vector<Stake> all;
    while (q.Next())
        all.push_back({std::stoll(q.Get(0)), q.Get(1), static_cast<eMoney>(std::stoi(q.Get(2))), std::stoll(q.Get(3))});
    return all;
}

bool Players::EndStakes(int64_t pot, std::string_view role) {
    // Here role is a LIKE pattern: "%" takes all rows of the pot, a plain id its own. Deleting
    // nothing is a success too.
    return Run(Query(mDb, "DELETE FROM stakes WHERE pot = ? AND role LIKE ?") << pot << role);
}

std::string Players::GetNote(std::string_view role, std::string_view name) const {
    Query q(mDb, "SELECT text FROM notes WHERE role = ? AND name = ?");
    q << role << name;
    return q.Next() ? q.Get(0) : std::string();
}

void Players::SetNote(std::string_view role, std::string_view name, std::string_view text) {
    Run((Query(mDb, "INSERT OR REPLACE INTO notes (role, name, text) VALUES (?, ?, ?)") << role << name).Bytes(text));
}

bool Players::Together(const std::function<bool()>& f) {
    sqlite3_exec(mDb, "SAVEPOINT together", nullptr, nullptr, nullptr);
    const bool done = f();
    if (!done) sqlite3_exec(mDb, "ROLLBACK TO together", nullptr, nullptr, nullptr);
    // ROLLBACK TO undoes the writes but leaves the savepoint open, so RELEASE is needed either
    // way. Calls may nest, as when PayWinners runs PayFromPot: the name means the innermost one,
    // and the outermost RELEASE commits. If SQLite has already rolled everything back, RELEASE
    // fails and the result is false.
    Query release(mDb, "RELEASE together");
    const bool isKept = Run(release) && done;
    TellPaid();
    return isKept;
}

std::string MakeSecret() {
    uint8_t chance[24];
    if (RAND_bytes(chance, sizeof chance) != 1) return {};
    std::string secret;
    for (uint8_t c : chance) secret += fmt::format("{:02x}", c);
    return secret;
}

std::string Players::MakeToken(std::string_view role) {
    constexpr int64_t kSeconds = 30 * 24 * 3600;  // clients keep theirs for a week
    const std::string token = MakeSecret();
    if (token.empty()) return {};
    const bool kept = Run(Query(mDb, "INSERT INTO tokens (digest, role, until) VALUES (?, ?, ?)").Bytes(Digest(token))
                          << role << mHost.GetDate() + kSeconds);
    return kept ? token : std::string();
}

// Expired rows are deleted first, so the lookup compares no dates. A token still works in the very
// second stored in until. Step is called directly because Run is not const.
std::string Players::FindToken(std::string_view token) const {
    (Query(mDb, "DELETE FROM tokens WHERE until < ?") << mHost.GetDate()).Step();
    Query q(mDb, "SELECT role FROM tokens WHERE digest = ?");
    q.Bytes(Digest(token));
    return q.Next() ? q.Get(0) : std::string();
}

}  // namespace cr::standin
