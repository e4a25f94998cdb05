// Classes by name, and casts between them.
#include <gtest/gtest.h>

#include <thread>

#include "platform/qxmdbgu/create.h"

namespace {
// Registers small shape classes by name and makes objects of them through createAs, which also
// casts to the wanted interface. A registration lasts as long as its tClassImplementation object,
// so the scopes in the tests decide which class a name leads to. Failures show up as a null
// pointer and a code in the status.
struct iShape : virtual Object {
  virtual u32 corners() const = 0;
};
struct tSquare : iShape {
  u32 corners() const override { return 4; }
};
struct tTriangle : iShape {
  u32 corners() const override { return 3; }
};
struct iSolid : virtual Object {};

TEST(Broker, MakesObjectsOfRegisteredClassesOnly) {
  Status status;
  {
    const nQXORB100::tClassImplementation square = registered<tSquare>("test::tShape");
    EXPECT_EQ(createAs<iShape>("test::tShape", status)->corners(), 4u);
    {
      // The newer registration hides the older one of the same name. When it goes, the name leads
      // to the square again.
      const nQXORB100::tClassImplementation triangle = registered<tTriangle>("test::tShape");
      EXPECT_EQ(createAs<iShape>("test::tShape", status)->corners(), 3u);
    }
    const auto again = createAs<iShape>("test::tShape", status);
    EXPECT_EQ(again->corners(), 4u);
    EXPECT_EQ(again->getClass(status.code), nQXORB100::classOf<tSquare>());
    EXPECT_EQ(status.code, 0);

    // The name is found, but a square is no iSolid, so the cast fails rather than the lookup.
    EXPECT_EQ(createAs<iSolid>("test::tShape", status), nullptr);
    EXPECT_EQ(status.code, code::wrongClass);
  }
  // Otherwise wrongClass would still be in the status when the next lookup reports its own code.
  status.clear();
  EXPECT_EQ(createAs<iShape>("test::tShape", status), nullptr);
  EXPECT_EQ(status.code, code::notFound);
}

TEST(Broker, AbstractClassesRefuse) {
  const nQXORB100::tClassImplementation shape = registeredAbstract<iShape>("test::iShape");
  Status status;
  EXPECT_EQ(createAs<iShape>("test::iShape", status), nullptr);
  EXPECT_EQ(status.code, code::abstractClass);
}

// Who has to clean up after an error passes a code of its own.
TEST(Broker, AnErrorStopsMakingAndDestroying) {
  const nQXORB100::tClassImplementation shapes[] = {registered<tSquare>("test::tSquare"),
                                                    registeredAbstract<iShape>("test::iShape")};
  for (const auto& shape : shapes) {
    SCOPED_TRACE(shape.name);
    i32 code = code::internalInconsistency;
    // Even the abstract class leaves the given code as it is instead of putting abstractClass in
    // its place.
    EXPECT_EQ(shape.factory(code), nullptr);
    EXPECT_EQ(code, code::internalInconsistency);
  }
  struct tWitness : tSquare {
    explicit tWitness(bool& isGone) : isGone(isGone) {}
    ~tWitness() override { isGone = true; }
    bool& isGone;
  };
  bool isGone = false;
  Object* const witness = new tWitness(isGone);
  // The order matters: -1 is an error and leaves the object alive, then 1 is a mere warning and
  // lets it be destroyed. The other way round the second call would get a dead object.
  for (const auto& [given, expected] : {std::pair(-1, false), {1, true}}) {
    i32 code = given;
    shapes[0].destroy(witness, code);
    EXPECT_EQ(isGone, expected);
    EXPECT_EQ(code, given);
  }
}

TEST(Broker, TakesRegistrationsFromManyThreads) {
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t) {
    threads.emplace_back([t] {
      // Each thread has a name of its own, so none can hide or remove the class of another; what
      // they share is the registry. The thread number is captured by value because the loop goes
      // on changing it.
      const std::string name = "test::t" + std::to_string(t);
      for (int i = 0; i < 500; ++i) {
        const nQXORB100::tClassImplementation square = registered<tSquare>(name.c_str());
        Status status;
        EXPECT_NE(createAs<iShape>(name, status), nullptr);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}
}  // namespace
