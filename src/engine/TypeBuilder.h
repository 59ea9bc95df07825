// How a class describes itself to the registry:
//
//   static void Describe(TypeBuilder<Door>& type) {
//     type.In("Vantorel").template Base<Component>();
//     type.Fields<&Door::speed, &Door::sound>();   // designer-set
//     type.InertFields<&Door::colour>();           // designer-set, but without effect
//     type.Properties<&Door::isOpen>();            // scripts may read and write it
//     type.Methods<&Door::Open, &Door::Close>();   // scripts and messages may call it
//   }
//
// Members are registered under their C++ names, without the "_" at the end of private ones. To give one
// another name in stored files and scripts, use type.Field("speed", &Door::pace), type.Method("Open",
// &Door::Unlock) and so on.
//
// Enums, and types without such a member function, use a free function DescribeType(TypeBuilder<T>&) in the
// type's namespace.
#pragma once

#include <tuple>

#include "engine/FieldCodec.h"
#include "engine/JsonValue.h"
#include "engine/Script.h"
#include "engine/SpelledNames.h"
#include "engine/ValueArray.h"
#include "engine/base/Delegate.h"
#include "engine/base/Format.h"

namespace engine {

template <class T>
class TypeBuilder;

namespace detail {

template <class T>
concept Described = requires(TypeBuilder<T>& type) {
  T::Describe(type);
}
|| requires(TypeBuilder<T>& type) {
  DescribeType(type);
}
|| std::is_enum_v<T>;

// Returns the function that registers the record in a field or in its list: an unregistered one would be read
// without its fields. Null for a field without records.
template <class M>
constexpr void (*AddContentOf())() {
  if constexpr (Described<M>) {
    return &Registry::Add<M>;
  } else if constexpr (requires { typename M::value_type; } && !std::is_same_v<M, std::string>) {
    return AddContentOf<typename M::value_type>();
  } else {
    return nullptr;
  }
}

template <class T>
constexpr const Type& ElementOf(Ref<T>*) {
  return TypeOf<T>();
}
template <class M>
constexpr const Type& ElementOf(M*) {
  if constexpr (requires { typename M::value_type; } && !std::is_same_v<M, std::string>) {
    return ElementOf(static_cast<typename M::value_type*>(nullptr));
  } else {
    return TypeOf<M>();
  }
}

template <class M>
inline constexpr FieldKind kFieldKind{&TypeOf<M>(), &kCodecOf<M>, &ElementOf(static_cast<M*>(nullptr)),
                                      AddContentOf<M>()};

template <class A>
constexpr Parameter ParameterOf() {
  using Traits = ValueTraits<std::remove_cvref_t<A>>;
  return {Traits::kKind, Traits::GetType()};
}
template <class... A>
inline constexpr std::array<Parameter, sizeof...(A)> kParameters{ParameterOf<A>()...};

}  // namespace detail

template <class T>
class TypeBuilder {
 public:
  explicit TypeBuilder(Type::Description& description) : description_(description) {}

  TypeBuilder& Name(std::string_view name) {
    description_.name = name;
    return *this;
  }
  // "Engine.UI" makes the name of a class Label "Engine.UI.Label".
  TypeBuilder& In(std::string_view place) {
    description_.SetPlace(place);
    return *this;
  }

  // Gives scripts copies of this type, as for small records such as vectors; see Type::IsCopied.
  TypeBuilder& Copied() {
    description_.copied = true;
    return *this;
  }

  // Registers the base too. Bases are listed nearest first; virtual bases are not supported.
  template <class B>
  TypeBuilder& Base() {
    static_assert(std::is_base_of_v<B, T>);
    Registry::Add<B>();
    // The address is only computed, never used, so that no instance is needed.
    alignas(T) static std::byte sample[sizeof(T)];
    const B* const base = reinterpret_cast<T*>(sample);
    description_.AddBase(TypeOf<B>(), reinterpret_cast<const std::byte*>(base) - sample);
    return *this;
  }

  // Registers the field's type too.
  template <class M, class C>
  TypeBuilder& Field(std::string_view name, M C::*member) {
    static_assert(std::is_base_of_v<C, T>);
    alignas(T) static std::byte sample[sizeof(T)];
    const auto* address = reinterpret_cast<std::byte*>(&(reinterpret_cast<T*>(sample)->*member));
    description_.AddField(name, address - sample, detail::kFieldKind<M>);
    return *this;
  }

  template <auto... kMembers>
  TypeBuilder& Fields() {
    (Field(detail::MemberName<kMembers>(), kMembers), ...);
    return *this;
  }
  // Stored content may set these fields, but they have no effect.
  template <auto... kMembers>
  TypeBuilder& InertFields() {
    const size_t first = description_.fields.size();
    Fields<kMembers...>();
    for (size_t i = first; i < description_.fields.size(); ++i) description_.fields[i].isInert = true;
    return *this;
  }
  template <auto... kMembers>
  TypeBuilder& Properties() {
    (Property(detail::MemberName<kMembers>(), kMembers), ...);
    return *this;
  }
  template <auto... kMembers>
  TypeBuilder& Methods() {
    (Method(detail::MemberName<kMembers>(), kMembers), ...);
    return *this;
  }
  template <auto... kFunctions>
  TypeBuilder& StaticMethods() {
    (StaticMethod(detail::MemberName<kFunctions>(), kFunctions), ...);
    return *this;
  }
  template <auto... kVariables>
  TypeBuilder& StaticProperties() {
    (StaticProperty(detail::MemberName<kVariables>(), kVariables), ...);
    return *this;
  }

  // Adds a member function, or a function or captureless closure that takes `T&` first. Further calls with
  // the same name add overloads.
  template <class F>
  TypeBuilder& Method(std::string_view name, F function) {
    description_.AddMethod(name, OnObject(Decay(function)), AnyPointer(Decay(function)));
    return *this;
  }
  template <class F>
  TypeBuilder& StaticMethod(std::string_view name, F function) {
    description_.AddMethod(name, Static(Decay(function)), AnyPointer(Decay(function)));
    return *this;
  }
  // A function that makes a T (or a handle to one) from its arguments.
  template <class F>
  TypeBuilder& Constructor(F function) {
    description_.AddConstructor(Static(Decay(function)), AnyPointer(Decay(function)));
    return *this;
  }
  template <class... Args>
  TypeBuilder& Constructor() {
    return Constructor([](Args... args) { return T(std::forward<Args>(args)...); });
  }

  // A data member, or a getter and perhaps a setter. Data members that are lists or shared records are
  // returned as parts of their owner, so that scripts can change them.
  template <class M, class C>
  requires(!std::is_function_v<M>) TypeBuilder& Property(std::string_view name, M C::*member) {
    const AnyPointer pointer(member);
    description_.AddProperty(name, kGetMember<M, C>, pointer, kSetMember<M, C>, pointer);
    return *this;
  }
  template <class Getter>
  requires(!std::is_member_object_pointer_v<Getter>) TypeBuilder& Property(std::string_view name,
                                                                           Getter getter) {
    description_.AddProperty(name, OnObject(Decay(getter)), AnyPointer(Decay(getter)));
    return *this;
  }
  template <class Getter, class Setter>
  TypeBuilder& Property(std::string_view name, Getter getter, Setter setter) {
    description_.AddProperty(name, OnObject(Decay(getter)), AnyPointer(Decay(getter)),
                             OnObject(Decay(setter)), AnyPointer(Decay(setter)));
    return *this;
  }
  template <class M>
  requires(!std::is_function_v<M>) TypeBuilder& StaticProperty(std::string_view name, M* variable) {
    const AnyPointer pointer(variable);
    description_.AddProperty(name, kGetVariable<M>, pointer, kSetVariable<M>, pointer);
    return *this;
  }
  template <class Getter>
  requires std::is_invocable_v<Getter> TypeBuilder& StaticProperty(std::string_view name, Getter getter) {
    description_.AddProperty(name, Static(Decay(getter)), AnyPointer(Decay(getter)));
    return *this;
  }
  template <class Getter, class Setter>
  TypeBuilder& StaticProperty(std::string_view name, Getter getter, Setter setter) {
    description_.AddProperty(name, Static(Decay(getter)), AnyPointer(Decay(getter)), Static(Decay(setter)),
                             AnyPointer(Decay(setter)));
    return *this;
  }

 private:
  // Turns closures without captures into function pointers, which an AnyPointer can hold.
  template <class F>
  static constexpr auto Decay(F function) {
    if constexpr (std::is_class_v<F>) {
      return +function;
    } else {
      return function;
    }
  }

  template <class M>
  static Value Inside(const Value& owner, M& member) {
    if constexpr (!std::is_const_v<M> && requires { ValueTraits<M>::Inside(owner, member); }) {
      return ValueTraits<M>::Inside(owner, member);
    } else {
      return Value::Of(member);
    }
  }

  template <class M, class C>
  static constexpr Signature kGetMember{
      [](const engine::Method& method, void* self, std::span<const Value> owner) {
        auto& content = static_cast<T*>(self)->*method.function.As<M C::*>();
        return owner.empty() ? Value::Of(content) : Inside(owner[0], content);
      }};
  template <class M, class C>
  static constexpr Signature kSetMember = [] {
    Signature signature;
    if constexpr (!std::is_const_v<M>) {
      signature.invoke = [](const engine::Method& method, void* self, std::span<const Value> arguments) {
        static_cast<T*>(self)->*method.function.As<M C::*>() = arguments[0].To<M>();
        return Value();
      };
    }
    return signature;
  }();

  template <class M>
  static constexpr Signature kGetVariable = [] {
    Signature signature{.isStatic = true};
    signature.invoke = [](const engine::Method& method, void*, std::span<const Value>) {
      return Inside(Value(), *method.function.As<M*>());
    };
    return signature;
  }();
  template <class M>
  static constexpr Signature kSetVariable = [] {
    Signature signature{.isStatic = true};
    if constexpr (!std::is_const_v<M>) {
      signature.invoke = [](const engine::Method& method, void*, std::span<const Value> arguments) {
        *method.function.As<M*>() = arguments[0].To<M>();
        return Value();
      };
    }
    return signature;
  }();

  template <bool kStatic, class F, class R, class... A, size_t... I>
  static constexpr Signature::Invoke InvokerOf(std::index_sequence<I...>) {
    return [](const engine::Method& method, [[maybe_unused]] void* self,
              [[maybe_unused]] std::span<const Value> arguments) -> Value {
      const auto call = [&]() -> R {
        if constexpr (kStatic) {
          return method.function.As<F>()(arguments[I].template To<A>()...);
        } else if constexpr (std::is_member_function_pointer_v<F>) {
          return (static_cast<T*>(self)->*method.function.As<F>())(arguments[I].template To<A>()...);
        } else {
          return method.function.As<F>()(*static_cast<T*>(self), arguments[I].template To<A>()...);
        }
      };
      if constexpr (std::is_void_v<R>) {
        call();
        return {};
      } else {
        return Value::Of(call());
      }
    };
  }

  template <bool kStatic, class F, class R, class... A>
  static constexpr Signature kSignature{InvokerOf<kStatic, F, R, A...>(std::index_sequence_for<A...>()),
                                        detail::kParameters<A...>, kStatic};

  // How a function is called on an object.
  template <class R, class C, class... A>
  static constexpr const Signature& OnObject(R (C::*)(A...)) {
    static_assert(std::is_base_of_v<C, T>);
    return kSignature<false, R (C::*)(A...), R, A...>;
  }
  template <class R, class C, class... A>
  static constexpr const Signature& OnObject(R (C::*)(A...) const) {
    static_assert(std::is_base_of_v<C, T>);
    return kSignature<false, R (C::*)(A...) const, R, A...>;
  }
  template <class R, class Self, class... A>
  static constexpr const Signature& OnObject(R (*)(Self, A...)) {
    static_assert(std::is_base_of_v<std::remove_cvref_t<Self>, T>,
                  "the first parameter is the object itself");
    return kSignature<false, R (*)(Self, A...), R, A...>;
  }
  template <class R, class... A>
  static constexpr const Signature& Static(R (*)(A...)) {
    return kSignature<true, R (*)(A...), R, A...>;
  }

  Type::Description& description_;
};

template <class T>
void Registry::Add() {
  static constexpr auto kRegistration = [] {
    Type::Registration registration;
    if constexpr (std::is_enum_v<T>) registration.enumerators = &EnumeratorsOf<T>;
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T> &&
                  !std::is_abstract_v<T>) {
      registration.create = [] { return static_cast<Object*>(new T); };
    }
    if constexpr (requires { T::template CallbacksOf<T>(); }) {
      registration.callbackMask = T::template CallbacksOf<T>();
    }
    if constexpr (requires(TypeBuilder<T> & type) { T::Describe(type); }) {
      registration.describe = [](Type::Description& description) {
        TypeBuilder<T> type(description);
        T::Describe(type);
      };
    } else if constexpr (requires(TypeBuilder<T> & type) { DescribeType(type); }) {
      registration.describe = [](Type::Description& description) {
        TypeBuilder<T> type(description);
        DescribeType(type);
      };
    }
    return registration;
  }();
  Add(TypeOf<T>(), kRegistration);
}

// Script tables and functions as values. An empty value gives a table or function that isn't set.
template <>
struct ValueTraits<ScriptTable> {
  static constexpr ParameterKind kKind = ParameterKind::Table;
  static constexpr const Type* GetType() { return &TypeOf<ScriptTable>(); }
  static Value To(ScriptTable value) { return value ? Value::Keep(std::move(value)) : Value(); }
  static ScriptTable Strict(const Value& value) {
    if (value.IsNone()) return {};
    if (const auto* found = value.Find<ScriptTable>()) return *found;
    ThrowMismatch(value, TypeOf<ScriptTable>());
  }
  static ScriptTable From(const Value& value) { return Strict(value); }
};
template <>
struct ValueTraits<ScriptFunction> {
  static constexpr ParameterKind kKind = ParameterKind::Function;
  static constexpr const Type* GetType() { return &TypeOf<ScriptFunction>(); }
  static Value To(ScriptFunction value) { return value.GetBody() ? Value::Keep(std::move(value)) : Value(); }
  static ScriptFunction Strict(const Value& value) {
    if (value.IsNone()) return {};
    if (const auto* found = value.Find<ScriptFunction>()) return *found;
    ThrowMismatch(value, TypeOf<ScriptFunction>());
  }
  static ScriptFunction From(const Value& value) { return Strict(value); }
};

// Turns a script's function into a typed Delegate. Equal functions give equal delegates.
template <class R, class... A>
struct ValueTraits<Delegate<R(A...)>> {
  using Callable = Delegate<R(A...)>;
  struct ScriptTarget final : Callable::Target {
    explicit ScriptTarget(ScriptFunction f) : function(std::move(f)) {}
    R Call(A... args) const override {
      const Value list[] = {Value::Of(args)..., Value()};
      const std::span<const Value> arguments(list, sizeof...(A));
      if constexpr (std::is_void_v<R>) {
        function(arguments);
      } else if constexpr (std::is_same_v<R, bool>) {
        return function.CallOne(arguments).IsTrue();
      } else {
        const Value answer = function.CallOne(arguments);
        try {
          return answer.To<R>();
        } catch (const ConversionError& error) {
          ThrowWrongAnswer(function, error);
        }
      }
    }
    bool Same(const typename Callable::Target& other) const override {
      return function == static_cast<const ScriptTarget&>(other).function;
    }
    bool Alive() const override { return static_cast<bool>(function); }
    ScriptFunction function;
  };
  // A callable of the program, as scripts hold and call it.
  struct NativeBody final : ScriptFunction::Body {
    explicit NativeBody(Callable c) : callable(std::move(c)) {}
    std::vector<Value> Call(std::span<const Value> arguments) const override {
      return [&]<size_t... I>(std::index_sequence<I...>)->std::vector<Value> {
        const Value none{};
        const auto argument = [&](size_t i) -> const Value& {
          return i < arguments.size() ? arguments[i] : none;
        };
        if constexpr (std::is_void_v<R>) {
          callable(argument(I).template To<A>()...);
          return {};
        } else {
          return {Value::Of(callable(argument(I).template To<A>()...))};
        }
      }
      (std::index_sequence_for<A...>());
    }
    bool Alive() const override { return static_cast<bool>(callable); }
    bool Same(const ScriptFunction::Body& other) const override {
      const auto* same = dynamic_cast<const NativeBody*>(&other);
      return same && callable == same->callable;
    }
    Callable callable;
  };
  static constexpr ParameterKind kKind = ParameterKind::Function;
  static constexpr const Type* GetType() { return &TypeOf<ScriptFunction>(); }
  static Value To(const Callable& value) {
    if (!value) return {};
    if (const auto* script = dynamic_cast<const ScriptTarget*>(value.GetTarget().get()))
      return Value::Of(script->function);
    return Value::Of(ScriptFunction(std::make_shared<NativeBody>(value)));
  }
  static Callable Strict(const Value& value) {
    const ScriptFunction function = value.As<ScriptFunction>();
    if (!function.GetBody()) return {};
    if (const auto* native = dynamic_cast<const NativeBody*>(function.GetBody().get()))
      return native->callable;
    return Callable(
        std::shared_ptr<const typename Callable::Target>(std::make_shared<ScriptTarget>(function)));
  }
  static Callable From(const Value& value) { return Strict(value); }
};

// Registers several types at once, such as all of a layer.
template <class... T>
void AddTypes() {
  (Registry::Add<T>(), ...);
}

}  // namespace engine
