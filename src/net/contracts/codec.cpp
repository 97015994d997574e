/*
 * Turns messages into frame bodies and back, more strictly than protobuf does by itself. Encode
 * settles a copy, so that plain serialising writes just the wanted members. Decode lets protobuf
 * parse first and then, where needed, has Check walk the raw bytes for members that the parser
 * quietly set aside. Check works from a ContractShape, which Learn builds once for a type and
 * keeps for good, so callers may hold on to the reference.
 */
#include "contracts/codec.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/unknown_field_set.h>
#include <google/protobuf/wire_format.h>

#include <mutex>

#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"

namespace cr {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;
using google::protobuf::internal::WireFormat;
using google::protobuf::internal::WireFormatLite;

/// Makes plain serialising write exactly the members that belong on the wire. Every default is 0, false or "".
bool Settle(Message& message) {
    const Reflection& access = *message.GetReflection();
    const Descriptor& type = *message.GetDescriptor();
    bool valid = true;
    for (int i = 0; i < type.field_count() && valid; ++i) {
        const FieldDescriptor* field = type.field(i);
        // Elements of a plain list are all written, zeros included, so there is nothing to settle.
        // Lists of records go on, since their insides need it.
        if (field->is_repeated() && !field->message_type()) continue;
        auto number = [&](auto get, auto set) {
            const auto value = (access.*get)(message, field);
            // Setting the value it already has marks the member as present, so a required number
            // that nobody set is still written as 0. An optional one at 0 is cleared instead.
            if (field->is_required())
                (access.*set)(&message, field, value);
            else if (value == 0)
                access.ClearField(&message, field);
        };
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                number(&Reflection::GetInt32, &Reflection::SetInt32);
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                number(&Reflection::GetInt64, &Reflection::SetInt64);
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                number(&Reflection::GetUInt32, &Reflection::SetUInt32);
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                number(&Reflection::GetUInt64, &Reflection::SetUInt64);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                number(&Reflection::GetBool, &Reflection::SetBool);
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                // Read as a bare number, because the value may have no name in the enumeration.
                // The first such value ends the walk and makes Encode return nothing.
                valid = field->enum_type()->FindValueByNumber(access.GetEnumValue(message, field)) != nullptr;
                if (valid) number(&Reflection::GetEnumValue, &Reflection::SetEnumValue);
                break;
            case FieldDescriptor::CPPTYPE_STRING: {
                // Raw bytes have no default: set and empty is a value.
                std::string scratch;
                if (field->is_optional() && field->type() == FieldDescriptor::TYPE_STRING &&
                    access.GetStringReference(message, field, &scratch).empty())
                    access.ClearField(&message, field);
                break;
            }
            case FieldDescriptor::CPPTYPE_MESSAGE:
                if (field->is_repeated()) {
                    for (int k = 0; k < access.FieldSize(message, field) && valid; ++k)
                        valid = Settle(*access.MutableRepeatedMessage(&message, field, k));
                } else if (access.HasField(message, field)) {
                    // Reached only for a record that is present, since MutableMessage would create
                    // a missing one and put it on the wire.
                    valid = Settle(*access.MutableMessage(&message, field));
                }
                break;
            default:
                break;  // no contract holds fractions
        }
    }
    return valid;
}

}  // namespace

/// What a type takes under each member number. Looked up once a type, since the check below runs for every frame.
struct ContractShape {
    struct Member {
        // No wire type has this value, so it marks the gaps between member numbers.
        uint8_t wire = kUnknown;
        bool packable = false;
        const ContractShape* record = nullptr;
        const EnumDescriptor* values = nullptr;
    };
    static constexpr uint8_t kUnknown = 0xff;

    const Reflection* access = nullptr;
    bool flat = true;  // no records inside
    // Indexed by member number, so the size is the highest number plus one.
    std::vector<Member> members;
    // The common members at a glance: how to pass what follows a key of one byte.
    enum eStep : uint8_t { eLookUp, eNumber, eText, eRecord };
    // Indexed by the whole key byte, number times 8 plus wire type: a varint under member 2 is at
    // 0x10. One byte reaches up to member 15. What isn't filled in stays eLookUp, the slow but
    // complete way.
    std::array<eStep, 0x80> steps{};
};

namespace {

const ContractShape& Learn(const Message& message) {
    static std::unordered_map<const Descriptor*, ContractShape> shapes;
    const Descriptor* type = message.GetDescriptor();
    // The entry exists before the members are walked, so a type that contains itself finds it and
    // the recursion ends. References to entries of an unordered_map survive later insertions,
    // which the record pointers rely on.
    auto [entry, fresh] = shapes.try_emplace(type);
    ContractShape& shape = entry->second;
    if (!fresh) return shape;
    shape.access = message.GetReflection();
    for (int i = 0; i < type->field_count(); ++i) {
        const FieldDescriptor* field = type->field(i);
        if (shape.members.size() <= static_cast<size_t>(field->number())) shape.members.resize(field->number() + 1);
        ContractShape::Member& member = shape.members[field->number()];
        member.wire = WireFormat::WireTypeForFieldType(field->type());
        member.packable = field->is_packable();
        member.values = field->enum_type();
        if (const Descriptor* inner = field->message_type()) {
            shape.flat = false;
            member.record = &Learn(*shape.access->GetMessageFactory()->GetPrototype(inner));
        }
        const int key = field->number() << 3 | member.wire;
        if (key >= 0x80) continue;
        // Enumerations stay at eLookUp, because their values have to be checked and not just
        // passed.
        if (member.wire == WireFormatLite::WIRETYPE_VARINT && !member.values)
            shape.steps[key] = ContractShape::eNumber;
        else if (member.wire == WireFormatLite::WIRETYPE_LENGTH_DELIMITED)
            shape.steps[key] = member.record ? ContractShape::eRecord : ContractShape::eText;
    }
    return shape;
}

// Knows no member, so everything inside an unknown group passes, even under numbers that the
// enclosing type uses.
const ContractShape kAnything;
constexpr ContractShape::Member kNone;

inline uint64_t Varint(const uint8_t*& at) {
    if (*at < 0x80) return *at++;
    uint64_t value = *at & 0x7f;
    // Seven bits a byte, lowest first. AC 02 gives 0x2C = 44, then 2 << 7 = 256, together 300. The
    // pointer ends behind the last byte.
    for (int shift = 7; *at++ & 0x80; shift += 7) value |= static_cast<uint64_t>(*at & 0x7f) << shift;
    return value;
}

/// The parser quietly keeps a known member of the wrong wire type, or with a value outside its enumeration, as an
/// unknown one. Finding those in the bytes costs far less than a walk through the message. The body has been parsed, so
/// every length and number in it is sound. Returns the end of the record or group, or nullptr.
const uint8_t* Check(const uint8_t* at, const uint8_t* end, const ContractShape& shape) {
    while (at != end) {
        const uint8_t key = *at;
        const auto step = key < 0x80 ? shape.steps[key] : ContractShape::eLookUp;
        if (step == ContractShape::eNumber) {
            // Passes the key and the first byte of the number. If that byte announces more, the
            // loop runs up to the first one without the top bit: in 08 AC 02 it takes the 02.
            at += 2;
            if (at[-1] & 0x80)
                while (*at++ & 0x80) {
                }
            continue;
        }
        if (step != ContractShape::eLookUp) {
            const auto length = static_cast<uint32_t>(Varint(++at));
            if (step == ContractShape::eRecord && !Check(at, at + length, *shape.members[key >> 3].record))
                return nullptr;
            at += length;
            continue;
        }
        // Keys from member 16 on take more bytes: C0 01 is 192, which is member 24 with wire type
        // 0.
        const auto tag = static_cast<uint32_t>(Varint(at));
        const uint32_t wire = tag & 7, number = tag >> 3;
        const ContractShape::Member& member = number < shape.members.size() ? shape.members[number] : kNone;
        // An unknown number passes with whatever wire type it has. A list of numbers may also come
        // packed, as one length-delimited block.
        if (member.wire != wire && member.wire != ContractShape::kUnknown && !(member.packable && wire == 2))
            return nullptr;
        switch (wire) {
            case WireFormatLite::WIRETYPE_VARINT:
                if (!member.values) {
                    while (*at++ & 0x80) {
                    }
                } else if (!member.values->FindValueByNumber(static_cast<int32_t>(Varint(at)))) {
                    return nullptr;
                }
                break;
            case WireFormatLite::WIRETYPE_FIXED64:
                at += 8;
                break;
            case WireFormatLite::WIRETYPE_LENGTH_DELIMITED: {
                const auto length = static_cast<uint32_t>(Varint(at));
                if (member.record && !Check(at, at + length, *member.record)) return nullptr;
                at += length;
                break;
            }
            case WireFormatLite::WIRETYPE_START_GROUP:
                // A group has no length, so the call gets the outer end and comes back from the
                // end tag, with the position just behind it.
                at = Check(at, end, kAnything);
                break;
            case WireFormatLite::WIRETYPE_END_GROUP:
                return at;
            case WireFormatLite::WIRETYPE_FIXED32:
                at += 4;
                break;
        }
    }
    return at;
}

}  // namespace

std::optional<std::string> Encode(const Message& message) {
    std::unique_ptr<Message> copy(message.New());
    copy->CopyFrom(message);
    // Settle changes what it is given, hence the copy. Partial serialising accepts required texts
    // and records that are missing.
    if (!Settle(*copy)) return std::nullopt;
    return copy->SerializePartialAsString();
}

const ContractShape& ShapeOf(const Message& message) {
    static std::mutex lock;
    // Guards the map inside Learn. The shape may be read after the lock is gone, because it is
    // complete by then and entries are never removed.
    std::lock_guard hold(lock);
    return Learn(message);
}

bool Decode(std::string_view body, Message& message) {
    return Decode(body, message, ShapeOf(message));
}

bool Decode(std::string_view body, Message& message, const ContractShape& shape) {
    if (message.ParsePartialFromArray(body.data(), static_cast<int>(body.size()))) {
        // What the parser sets aside lands among the unknown members. A type without records has
        // just one such set, so if it is empty the bytes needn't be read. With records inside,
        // each has its own set, and Check is the cheaper way.
        if (body.empty() || (shape.flat && shape.access->GetUnknownFields(message).empty())) return true;
        const auto* bytes = reinterpret_cast<const uint8_t*>(body.data());
        if (Check(bytes, bytes + body.size(), shape)) return true;
    }
    message.Clear();
    return false;
}

std::string EncodeValue(int32_t value) {
    gin::role::QueryRankData bare;
    bare.set_qureygametype(value);
    // Serialised without Settle, so a 0 that was set is still written: 0 gives 08 00, and 130
    // gives 08 82 01.
    return bare.SerializeAsString();
}

std::string EncodeValue(std::string_view value) {
    gin::role::SetPlayerInfo bare;
    bare.set_avator(std::string(value));
    return bare.SerializeAsString();
}

}  // namespace cr
