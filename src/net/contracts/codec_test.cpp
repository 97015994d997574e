/*
 * Checks the codec in three ways. Two tables pin exact bytes, one for what Encode writes and one
 * for what Decode accepts or refuses. The last test fills messages of many contracts with random
 * values, damages their bytes, and compares Decode's verdict with one reached by walking the
 * parsed message. Bodies are written as hexadecimal text, which Hex and Bytes convert.
 */
#include "contracts/codec.h"

#include <gtest/gtest.h>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/unknown_field_set.h>
#include <google/protobuf/util/message_differencer.h>

#include <random>

#include "contracts/account.pb.h"
#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"

namespace cr {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

std::string Hex(std::string_view bytes) {
    std::string text;
    // The unsigned type matters: a plain char may be negative, and FF would then print with a
    // minus sign.
    for (unsigned char c : bytes) text += fmt::format("{}{:02X}", text.empty() ? "" : " ", c);
    return text;
}

std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Two digits and a space make three characters a byte, so the text needs exactly one space
    // between bytes.
    for (size_t i = 0; i < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::unique_ptr<Message> New(const Message& prototype) {
    // An empty message of the same type as the given one, whose contents aren't copied.
    return std::unique_ptr<Message>(prototype.New());
}

template <class M, class Fill>
std::unique_ptr<Message> Make(Fill fill) {
    // Builds the concrete type so that the lambda can use its setters, then hands it on as a plain
    // Message for the table.
    auto message = std::make_unique<M>();
    fill(*message);
    return message;
}

TEST(Codec, WritesExactlyWhatBelongsOnTheWire) {
    using namespace gin;
    struct Case {
        const char* why;
        std::unique_ptr<Message> message;
        std::string_view hex;
    };
    const Case cases[] = {
        {"no members", Make<common::EmptyMessage>([](auto&) {}), ""},
        {"optional switch set to its default", Make<game::Quit>([](auto& m) { m.set_quit(false); }), ""},
        {"optional switch", Make<game::Quit>([](auto& m) { m.set_quit(true); }), "08 01"},
        {"optional text and number set to their defaults", Make<role::RetDelQueryFriend>([](auto& m) {
             // Only the required number of the innermost record is left: 0A 04 opens the name with
             // four bytes, 12 02 the headinfo with two, and 10 00 is that number. The gold, the
             // account and the switch are at their defaults and vanish.
             m.mutable_name()->mutable_headinfo()->set_gold(0);
             m.mutable_name()->set_account("");
             m.set_success(false);
         }),
         "0A 04 12 02 10 00"},
        {"required numbers never set, texts never set", Make<common::PlayerHeadInfo>([](auto&) {}), "10 00"},
        {"required text set to nothing", Make<common::PlayerHeadInfo>([](auto& m) { m.set_avator(""); }),
         "10 00 1A 00"},
        {"required record never set", Make<game::RivalEnter>([](auto&) {}), ""},
        {"required record set but empty", Make<game::RivalEnter>([](auto& m) { m.mutable_player(); }), "0A 02 10 00"},
        {"optional record set but empty", Make<role::S2CLuckySpinData>([](auto& m) { m.mutable_spindata(); }), "0A 00"},
        {"one text", Make<common::PlayerInfo>([](auto& m) { m.set_roleid("7é"); }), "0A 03 37 C3 A9"},
        {"high member numbers", Make<common::PlayerInfo>([](auto& m) {
             // 32 set bits need five bytes: four carry seven bits each, and 0F holds the last
             // four. The switch is member 24, whose key already takes two bytes, C0 01.
             m.set_lastlogintime(0xffffffff);
             m.set_trusteeship(true);
         }),
         "20 FF FF FF FF 0F C0 01 01"},
        {"tutorial match", Make<role::GinMatch>([](auto& m) {
             // Member 2 is required and was never set, so 10 00 appears between the game type and
             // the score.
             m.set_game_type(3);
             m.set_score(10);
             m.set_beginner(true);
         }),
         "08 03 10 00 20 0A 38 01"},
        {"negative number", Make<role::AddGroupReward>([](auto& m) { m.set_rewardnum(-1); }),
         "08 FF FF FF FF FF FF FF FF FF 01"},
        {"fixed width", Make<common::KeepAlive>([](auto& m) { m.set_client_utc_time(0x0102030405060708); }),
         "09 08 07 06 05 04 03 02 01"},
        {"64 bits", Make<game::PlayerSettle>([](auto& m) { m.set_texasscore(0x0308080202'0D0000); }),
         "10 00 50 80 80 B4 90 A0 80 82 84 03"},
        {"list, zero included", Make<game::CardGroup>([](auto& m) {
             // The list is written unpacked, with the key 08 before each element. 300 becomes AC
             // 02, and the 0 isn't dropped.
             for (int card : {1, 300, 0}) m.add_cards(card);
         }),
         "08 01 08 AC 02 08 00"},
        {"list of records", Make<game::UploadCard>([](auto& m) {
             // The first group takes two bytes, 08 05. The second is empty but still counts as an
             // element, hence 0A 00.
             m.add_groups()->add_cards(5);
             m.add_groups();
             m.set_round(2);
         }),
         "0A 02 08 05 0A 00 10 02"},
        {"raw bytes, set and empty", Make<game::GamePacket>([](auto& m) { m.set_msg(""); }), "08 00 10 00 1A 00"},
        {"raw bytes", Make<game::MoveCard>([](auto& m) { m.set_card("\x11\xff"); }), "0A 02 11 FF"},
        {"required choice never set", Make<game::S2CFold>([](auto&) {}), "08 00"},
        {"optional choice at its default",
         Make<role::WatchAdClick>([](auto& m) { m.set_adtype(role::WatchAdClick::RewardAd); }), ""},
        {"optional choice", Make<role::WatchAdClick>([](auto& m) { m.set_adtype(role::WatchAdClick::BankruptAd); }),
         "08 02"},
    };
    for (const auto& [why, message, hex] : cases) {
        SCOPED_TRACE(why);
        // Taken before encoding, to prove further down that Encode worked on a copy.
        const std::string before = message->SerializePartialAsString();
        const auto body = Encode(*message);
        ASSERT_TRUE(body);
        EXPECT_EQ(Hex(*body), hex);
        EXPECT_EQ(message->SerializePartialAsString(), before) << "the caller's message changed";

        auto plain = New(*message), ours = New(*message);
        // The bytes must also make sense to protobuf's own parser, and not just to our Decode.
        ASSERT_TRUE(plain->ParsePartialFromString(*body));
        // Equivalent treats an unset member like one at its default, so it forgives both the
        // members left out and the required zeros added.
        EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equivalent(*plain, *message));
        ASSERT_TRUE(Decode(*body, *ours));
        // Reading the body and encoding it again must give the same bytes, so nothing is lost or
        // added on the way.
        EXPECT_EQ(Hex(Encode(*ours).value()), hex);
    }
    // Bare values go around Encode's rule on defaults: 0 and the empty text are still written.
    EXPECT_EQ(Hex(EncodeValue(0)), "08 00");
    EXPECT_EQ(Hex(EncodeValue(130)), "08 82 01");
    EXPECT_EQ(Hex(EncodeValue("")), "0A 00");
    EXPECT_EQ(Hex(EncodeValue("42")), "0A 02 34 32");
}

TEST(Codec, ReadsWhatItMayAndRefusesTheRest) {
    using namespace gin;
    // Stands in the column of expected bytes for a body that Decode must turn down. It can't be
    // mistaken for hexadecimal text.
    constexpr std::string_view kRefused = "refused";
    // The table holds references to these empty messages, which serve only to name a type.
    const game::S2CFold fold;
    const role::RetFriendList friends;
    const common::PlayerHeadInfo head;
    const game::CardGroup cards;
    const game::UploadCard groups;
    const common::KeepAlive beat;
    struct Case {
        const char* why;
        const Message& type;
        std::string_view body, again;  // what encoding the read message gives
    };
    // A record in full: in 0A 05 0A 01 37 58 05 the first pair opens five bytes, 0A 01 37 is a
    // text, and 58 05 is member 11 with the value 5, outside its enumeration. With 04 at the end
    // the same body is sound. Where a body is accepted, the second column may still differ: packed
    // lists come back unpacked, missing required numbers are added, and unknown members move
    // behind the known ones.
    const Case cases[] = {
        {"empty", friends, "", ""},
        {"required members missing", fold, "12 01 37", "08 00 12 01 37"},
        {"any order, the last value counts", fold, "12 01 37 08 01 08 02", "08 02 12 01 37"},
        {"value outside its enumeration", fold, "08 03", kRefused},
        {"negative value outside it", fold, "08 FF FF FF FF FF FF FF FF FF 01", kRefused},
        {"the same deep inside", friends, "0A 05 0A 01 37 58 05", kRefused},
        {"a sound one deep inside", friends, "0A 05 0A 01 37 58 04", "0A 05 0A 01 37 58 04"},
        {"text as a number", head, "08 01", kRefused},
        {"number as a text", head, "12 01 37", kRefused},
        {"number as 32 bits", beat, "0D 01 02 03 04", kRefused},
        {"record as a number", friends, "08 01", kRefused},
        {"required members missing deep inside", friends, "0A 05 12 03 0A 01 37", "0A 07 12 05 0A 01 37 10 00"},
        {"wrong wire type deep inside", friends, "0A 04 12 02 08 01", kRefused},
        {"cut in a text", head, "0A 05 41", kRefused},
        {"cut in a number", cards, "08 80", kRefused},
        {"cut in a record", friends, "0A 05 0A 01", kRefused},
        {"no such wire type", cards, "0F 01", kRefused},
        {"member number 0", cards, "00 01", kRefused},
        {"packed list", cards, "0A 03 05 AC 02", "08 05 08 AC 02"},
        {"packed list inside", groups, "0A 04 0A 02 05 06", "0A 04 08 05 08 06"},
        {"unknown members survive behind the known ones", head, "78 05 10 04 FA 01 01 41", "10 04 78 05 FA 01 01 41"},
        {"unknown group that holds known numbers", friends, "1B 08 01 13 0A 01 41 14 1C 0A 00",
         "0A 00 1B 08 01 13 0A 01 41 14 1C"},
        {"unknown group left open", friends, "1B 08 01", kRefused},
        {"unknown fixed members inside", friends, "0A 10 A1 01 01 02 03 04 05 06 07 08 A5 01 01 02 03 04",
         "0A 10 A1 01 01 02 03 04 05 06 07 08 A5 01 01 02 03 04"},
        {"unknown fixed members", friends, "11 01 02 03 04 05 06 07 08 1D 01 02 03 04 0A 00",
         "0A 00 11 01 02 03 04 05 06 07 08 1D 01 02 03 04"},
    };
    for (const auto& [why, type, body, again] : cases) {
        SCOPED_TRACE(why);
        auto message = New(type);
        if (again == kRefused) {
            EXPECT_FALSE(Decode(Bytes(body), *message));
            // A refused body must leave nothing behind, not even the members read before the
            // fault.
            EXPECT_EQ(message->ByteSizeLong(), 0u);
        } else {
            ASSERT_TRUE(Decode(Bytes(body), *message));
            EXPECT_EQ(Hex(Encode(*message).value()), again);
        }
    }
    game::S2CFold known;  // the road of a type known when compiling
    // The argument's static type picks the template, which keeps its shape in a static variable.
    // The table above went through the Message overload, which looks the shape up at each call.
    EXPECT_FALSE(Decode(Bytes("08 03"), known));
    EXPECT_TRUE(Decode(Bytes("08 02"), known));
#ifdef NDEBUG  // with assertions the setter itself stops such a value
    known.set_status(static_cast<game::S2CFold::FoldStatus>(3));
    EXPECT_FALSE(Encode(known));
#endif
}

// A source of random messages and random damage. The seed is fixed, so for the same contracts a
// failing round comes back on the next run.
class Noise {
public:
    // Gives 0 to limit - 1, and 0 for a limit of 0, which keeps an empty body from causing a
    // division by zero.
    uint32_t Below(uint32_t limit) { return limit ? mSource() % limit : 0; }

    void Fill(Message& message, int depth) {
        const auto& access = *message.GetReflection();
        const Descriptor& type = *message.GetDescriptor();
        // A single member is filled or left out with even chances; a list gets 0 to 3 elements.
        for (int i = 0; i < type.field_count(); ++i)
            for (uint32_t n = Below(type.field(i)->is_repeated() ? 4 : 2); n > 0; --n)
                FillOne(message, access, type.field(i), depth);
    }

    void Damage(std::string& body) {
        // One to three changes follow each other on the same body, so a later one may hit what an
        // earlier one left, even nothing at all.
        for (uint32_t n = 1 + Below(3); n > 0; --n) {
            const size_t at = Below(body.size());
            // Cuts the body short, puts in a random byte, takes one out, or flips a single bit.
            // The last two need at least one byte.
            switch (Below(4)) {
                case 0:
                    body.resize(at);
                    break;
                case 1:
                    body.insert(at, 1, static_cast<char>(mSource()));
                    break;
                case 2:
                    if (!body.empty()) body.erase(at, 1);
                    break;
                default:
                    if (!body.empty()) body[at] ^= static_cast<char>(1 << Below(8));
            }
        }
    }

private:
    // Reflection wants Add for lists and Set for single members. Only the kinds that have a list
    // branch here may be repeated; a contract with a list of another kind needs its own branch.
    void FillOne(Message& m, const google::protobuf::Reflection& access, const FieldDescriptor* f, int depth) {
        const bool list = f->is_repeated();
        // Shifting by 0 to 63 bits spreads the numbers over all lengths, so short and long varints
        // both occur. The sign is kept: a shift of 63 leaves 0 or -1.
        const int64_t number = static_cast<int64_t>(mSource()) >> Below(64);
        switch (f->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                return list ? access.AddInt32(&m, f, number) : access.SetInt32(&m, f, number);
            case FieldDescriptor::CPPTYPE_INT64:
                return access.SetInt64(&m, f, number);
            case FieldDescriptor::CPPTYPE_UINT32:
                return access.SetUInt32(&m, f, number);
            case FieldDescriptor::CPPTYPE_UINT64:
                return access.SetUInt64(&m, f, number);
            case FieldDescriptor::CPPTYPE_BOOL:
                return list ? access.AddBool(&m, f, number & 1) : access.SetBool(&m, f, number & 1);
            case FieldDescriptor::CPPTYPE_ENUM:
                // Picks among the declared values by position, because Encode would refuse any
                // other and the test takes its result for granted.
                return access.SetEnum(&m, f, f->enum_type()->value(Below(f->enum_type()->value_count())));
            case FieldDescriptor::CPPTYPE_STRING: {
                // One letter repeated 0 to 11 times, so empty texts occur as well.
                std::string text(Below(12), static_cast<char>('a' + Below(26)));
                return list ? access.AddString(&m, f, text) : access.SetString(&m, f, text);
            }
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // The depth limits the nesting, without which a type that contains itself might go
                // on for long. At 0 the record is left out.
                if (depth > 0) Fill(list ? *access.AddMessage(&m, f) : *access.MutableMessage(&m, f), depth - 1);
                return;
            default:
                FAIL() << f->full_name();
        }
    }

    std::mt19937_64 mSource{20};
};

/// Whether the plain parser kept a known member among the unknown ones, which is how it hides a wrong value.
bool HidesKnownMember(const Message& message) {
    const auto& access = *message.GetReflection();
    const auto& unknown = access.GetUnknownFields(message);
    // Looks only at the numbers directly in this record. Those within an unknown group belong to
    // the group, just as Check sees it.
    for (int i = 0; i < unknown.field_count(); ++i)
        if (message.GetDescriptor()->FindFieldByNumber(unknown.field(i).number())) return true;
    std::vector<const FieldDescriptor*> set;
    // Lists only members that are present, so the walk goes into records that were really in the
    // body.
    access.ListFields(message, &set);
    for (const auto* field : set) {
        if (!field->message_type()) continue;
        if (!field->is_repeated() && HidesKnownMember(access.GetMessage(message, field))) return true;
        for (int i = 0; field->is_repeated() && i < access.FieldSize(message, field); ++i)
            if (HidesKnownMember(access.GetRepeatedMessage(message, field, i))) return true;
    }
    return false;
}

TEST(Codec, EveryContractStandsDamagedBodies) {
    using namespace gin;
    std::vector<const Descriptor*> types;
    // One message from each contract file leads to its descriptor, and from there to every
    // top-level message in that file. A new contract file needs one entry here.
    for (const Descriptor* one :
         {account::Login::descriptor(), common::Annex::descriptor(), game::WinningGoalsItem::descriptor(),
          game::S2CFold::descriptor(), game::onceRaise::descriptor(), game::Declare::descriptor(),
          game::MoveCard::descriptor(), game::Over::descriptor(), game::RetPoker::descriptor(),
          game::TexasOver::descriptor(), role::TopList::descriptor(), role::Login::descriptor(),
          role::RewardItem::descriptor(), role::QuestBuy::descriptor(), role::FriendList::descriptor()})
        for (int i = 0; i < one->file()->message_type_count(); ++i) types.push_back(one->file()->message_type(i));

    Noise noise;
    int read = 0, refused = 0;
    // The types take turns, so each gets about the same share of the rounds.
    for (int round = 0; round < 100'000; ++round) {
        const Descriptor* type = types[round % types.size()];
        const Message& prototype = *google::protobuf::MessageFactory::generated_factory()->GetPrototype(type);
        auto message = New(prototype), ours = New(prototype), plain = New(prototype);
        noise.Fill(*message, 3);
        std::string body = Encode(*message).value();
        // Before any damage the body must be read, and encoding it again must give the same bytes.
        ASSERT_TRUE(Decode(body, *ours)) << type->full_name();
        ASSERT_EQ(Encode(*ours), body) << type->full_name();

        noise.Damage(body);
        // The expected verdict comes by a slower road that shares no code with Check: the plain
        // parser accepts the body, and no record hides a known member among its unknown ones.
        const bool sound = plain->ParsePartialFromString(body) && !HidesKnownMember(*plain);
        ASSERT_EQ(Decode(body, *ours), sound) << type->full_name() << ": " << Hex(body);
        if (sound) {
            // A damaged but readable body may hold its members in another order or carry unknown
            // ones, so it isn't compared with the new bytes. From the first encoding on, however,
            // reading and writing must change nothing more.
            const auto again = Encode(*ours);
            ASSERT_TRUE(again && Decode(*again, *plain)) << type->full_name() << ": " << Hex(body);
            ASSERT_EQ(Encode(*plain), again) << type->full_name() << ": " << Hex(body);
        }
        ++(sound ? read : refused);
    }
    // Both outcomes have to be common, or the comparison above would prove little: damage that
    // nearly always or hardly ever spoils a body would leave one side untested.
    EXPECT_GT(read, 10'000);
    EXPECT_GT(refused, 10'000);
}

}  // namespace
}  // namespace cr
