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

// True while T is being registered. Prevents endless recursion, as a record may hold a list of its own type.
template <class T>
inline bool describing = false;

// Registers the records that a field holds: an unregistered one would be read without its fields.
template <class M>
void AddFieldType() {
  if constexpr (Described<M>) {
    if (!describing<M>) Registry::Add<M>();
  } else if constexpr (requires { typename M::value_type; } && !std::is_same_v<M, std::string>) {
    AddFieldType<typename M::value_type>();
  }
}

template <class A>
Parameter ParameterOf() {
  using Traits = ValueTraits<std::remove_cvref_t<A>>;
  return {Traits::kKind, Traits::GetType()};
}

template <class T>
const Type& ElementOf(Ref<T>*) {
  return TypeOf<T>();
}
template <class M>
const Type& ElementOf(M*) {
  if constexpr (requires { typename M::value_type; } && !std::is_same_v<M, std::string>) {
    return ElementOf(static_cast<typename M::value_type*>(nullptr));
  } else {
    return TypeOf<M>();
  }
}

}  // namespace detail

template <class T>
class TypeBuilder {
 public:
  TypeBuilder() : description_(std::make_unique<Type::Description>()) {
    description_->name = detail::OutsideName(detail::SpelledType<T>());
    if constexpr (std::is_enum_v<T>) description_->enumNames = EnumeratorsOf<T>();
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T> &&
                  !std::is_abstract_v<T>) {
      description_->create = [] { return static_cast<Object*>(new T); };
    }
    if constexpr (requires { T::template CallbacksOf<T>(); }) {
      description_->callbackMask = T::template CallbacksOf<T>();
    }
  }

  TypeBuilder& Name(std::string name) {
    description_->name = std::move(name);
    return *this;
  }
  // "Engine.UI" makes the name of a class Label "Engine.UI.Label".
  TypeBuilder& In(const std::string& place) {
    return Name(place + "." + std::string(detail::LastName(detail::SpelledType<T>())));
  }

  // Gives scripts copies of this type, as for small records such as vectors; see Type::IsCopied.
  TypeBuilder& Copied() {
    description_->copied = true;
    return *this;
  }

  // Registers the base too. Bases are listed nearest first; virtual bases are not supported.
  template <class B>
  TypeBuilder& Base() {
    static_assert(std::is_base_of_v<B, T>);
    Registry::Add<B>();
    description_->bases.push_back(&TypeOf<B>());
    // The address is only computed, never used, so that no instance is needed.
    alignas(T) static std::byte sample[sizeof(T)];
    T* const object = reinterpret_cast<T*>(sample);
    description_->ownOffsets.push_back(
        static_cast<int32_t>(reinterpret_cast<std::byte*>(static_cast<B*>(object)) - sample));
    return *this;
  }

  // Registers the field's type too.
  template <class M, class C>
  TypeBuilder& Field(std::string_view name, M C::*member) {
    static_assert(std::is_base_of_v<C, T>);
    detail::AddFieldType<M>();
    alignas(T) static std::byte sample[sizeof(T)];
    const auto* address = reinterpret_cast<std::byte*>(&(reinterpret_cast<T*>(sample)->*member));
    description_->AddField(name, static_cast<size_t>(address - sample), TypeOf<M>(), CodecOf<M>(),
                           detail::ElementOf(static_cast<M*>(nullptr)));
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
    const size_t first = description_->fields.size();
    Fields<kMembers...>();
    for (size_t i = first; i < description_->fields.size(); ++i) description_->fields[i].isInert = true;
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
    description_->AddMethod(MakeMethod<false>(name, Decay(function)));
    return *this;
  }
  template <class F>
  TypeBuilder& StaticMethod(std::string_view name, F function) {
    description_->AddMethod(MakeMethod<true>(name, Decay(function)));
    return *this;
  }
  // A function that makes a T (or a handle to one) from its arguments.
  template <class F>
  TypeBuilder& Constructor(F function) {
    description_->constructors.push_back(MakeMethod<true>("new", Decay(function)));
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
    engine::Property property{std::string(name), &TypeOf<T>(), false, {}, {}};
    property.get =
        PlainMethod(member, [](const engine::Method& method, void* self, std::span<const Value> owner) {
          auto& content = static_cast<T*>(self)->*method.Function<M C::*>();
          return owner.empty() ? Value::Of(content) : Inside(owner[0], content);
        });
    if constexpr (!std::is_const_v<M>) {
      property.set =
          PlainMethod(member, [](const engine::Method& method, void* self, std::span<const Value> arguments) {
            static_cast<T*>(self)->*method.Function<M C::*>() = arguments[0].To<M>();
            return Value();
          });
    }
    description_->properties.push_back(std::move(property));
    return *this;
  }
  template <class Getter>
  requires(!std::is_member_object_pointer_v<Getter>) TypeBuilder& Property(std::string_view name,
                                                                           Getter getter) {
    description_->properties.push_back(
        {std::string(name), &TypeOf<T>(), false, MakeMethod<false>(name, Decay(getter)), {}});
    return *this;
  }
  template <class Getter, class Setter>
  TypeBuilder& Property(std::string_view name, Getter getter, Setter setter) {
    description_->properties.push_back({std::string(name), &TypeOf<T>(), false,
                                        MakeMethod<false>(name, Decay(getter)),
                                        MakeMethod<false>(name, Decay(setter))});
    return *this;
  }
  template <class M>
  requires(!std::is_function_v<M>) TypeBuilder& StaticProperty(std::string_view name, M* variable) {
    engine::Property property{std::string(name), &TypeOf<T>(), true, {}, {}};
    property.get = PlainMethod(variable, [](const engine::Method& method, void*, std::span<const Value>) {
      return Inside(Value(), *method.Function<M*>());
    });
    property.get.isStatic = true;
    if constexpr (!std::is_const_v<M>) {
      property.set =
          PlainMethod(variable, [](const engine::Method& method, void*, std::span<const Value> arguments) {
            *method.Function<M*>() = arguments[0].To<M>();
            return Value();
          });
      property.set.isStatic = true;
    }
    description_->properties.push_back(std::move(property));
    return *this;
  }
  template <class Getter>
  requires std::is_invocable_v<Getter> TypeBuilder& StaticProperty(std::string_view name, Getter getter) {
    description_->properties.push_back(
        {std::string(name), &TypeOf<T>(), true, MakeMethod<true>(name, Decay(getter)), {}});
    return *this;
  }
  template <class Getter, class Setter>
  TypeBuilder& StaticProperty(std::string_view name, Getter getter, Setter setter) {
    description_->properties.push_back({std::string(name), &TypeOf<T>(), true,
                                        MakeMethod<true>(name, Decay(getter)),
                                        MakeMethod<true>(name, Decay(setter))});
    return *this;
  }

 private:
  friend class Registry;

  // Turns closures without captures into function pointers, so that a method's function always fits its small
  // storage.
  template <class F>
  static auto Decay(F function) {
    if constexpr (std::is_class_v<F>) {
      return +function;
    } else {
      return function;
    }
  }

  template <class F>
  static engine::Method PlainMethod(F function, engine::Method::Invoke invoke) {
    engine::Method method;
    static_assert(sizeof(F) <= sizeof method.function && std::is_trivially_copyable_v<F>);
    new (method.function.data()) F(function);
    method.owner = &TypeOf<T>();
    method.invoke = invoke;
    return method;
  }

  template <class M>
  static Value Inside(const Value& owner, M& member) {
    if constexpr (!std::is_const_v<M> && requires { ValueTraits<M>::Inside(owner, member); }) {
      return ValueTraits<M>::Inside(owner, member);
    } else {
      return Value::Of(member);
    }
  }

  template <class R, class Call>
  static Value Result(Call&& call) {
    if constexpr (std::is_void_v<R>) {
      call();
      return {};
    } else {
      return Value::Of(call());
    }
  }

  template <bool kStatic, class R, class C, class... A>
  static engine::Method MakeMethod(std::string_view name, R (C::*function)(A...)) {
    return MakeMember<R, C, decltype(function), A...>(name, function);
  }
  template <bool kStatic, class R, class C, class... A>
  static engine::Method MakeMethod(std::string_view name, R (C::*function)(A...) const) {
    return MakeMember<R, C, decltype(function), A...>(name, function);
  }
  template <class R, class C, class F, class... A>
  static engine::Method MakeMember(std::string_view name, F function) {
    static_assert(std::is_base_of_v<C, T>);
    auto method =
        PlainMethod(function, [](const engine::Method& method, void* self, std::span<const Value> arguments) {
          return [&]<size_t... I>(std::index_sequence<I...>) {
            return Result<R>([&]() -> R {
              return (static_cast<T*>(self)->*method.Function<F>())(arguments[I].template To<A>()...);
            });
          }
          (std::index_sequence_for<A...>());
        });
    method.SetSignature(name, {detail::ParameterOf<A>()...});
    return method;
  }

  template <bool kStatic, class R, class... A>
  static engine::Method MakeMethod(std::string_view name, R (*function)(A...)) {
    if constexpr (kStatic) {
      auto method =
          PlainMethod(function, [](const engine::Method& method, void*, std::span<const Value> arguments) {
            return [&]<size_t... I>(std::index_sequence<I...>) {
              return Result<R>(
                  [&]() -> R { return method.Function<R (*)(A...)>()(arguments[I].template To<A>()...); });
            }
            (std::index_sequence_for<A...>());
          });
      method.SetSignature(name, {detail::ParameterOf<A>()...});
      method.isStatic = true;
      return method;
    } else {
      return MakeFree<R, A...>(name, function);
    }
  }
  template <class R, class Self, class... A>
  static engine::Method MakeFree(std::string_view name, R (*function)(Self, A...)) {
    static_assert(std::is_base_of_v<std::remove_cvref_t<Self>, T>,
                  "the first parameter is the object itself");
    auto method =
        PlainMethod(function, [](const engine::Method& method, void* self, std::span<const Value> arguments) {
          return [&]<size_t... I>(std::index_sequence<I...>) {
            return Result<R>([&]() -> R {
              return method.Function<R (*)(Self, A...)>()(*static_cast<T*>(self),
                                                          arguments[I].template To<A>()...);
            });
          }
          (std::index_sequence_for<A...>());
        });
    method.SetSignature(name, {detail::ParameterOf<A>()...});
    return method;
  }

  std::unique_ptr<Type::Description> description_;
};

template <class T>
void Registry::Add() {
  Type& type = TypeOf<T>();
  if (type.IsRegistered()) return;
  TypeBuilder<T> builder;
  detail::describing<T> = true;
  if constexpr (requires { T::Describe(builder); }) {
    T::Describe(builder);
  } else if constexpr (requires { DescribeType(builder); }) {
    DescribeType(builder);
  }
  detail::describing<T> = false;
  Finish(type, std::move(builder.description_));
}

// Script tables and functions as values. An empty value gives a table or function that isn't set.
template <>
struct ValueTraits<ScriptTable> {
  static constexpr ParameterKind kKind = ParameterKind::Table;
  static const Type* GetType() { return &TypeOf<ScriptTable>(); }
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
  static const Type* GetType() { return &TypeOf<ScriptFunction>(); }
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
  static const Type* GetType() { return &TypeOf<ScriptFunction>(); }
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
