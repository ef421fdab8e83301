// Stands before every shader: the blocks that the renderer fills, and what surfaces have in common.

layout(std140) uniform FrameBlock
{
    mat4 ViewProjection; // of places relative to the camera
    mat4 SunProjection;
    vec4 CameraPosition; // w: depth at which the fog starts
    vec4 CameraForward;  // w: 1 / depth of the fog
    vec4 CameraRight;
    vec4 CameraUp;
    vec4 SunDirection; // w: strength of the shadows
    vec4 SunColor;
    vec4 AmbientSky;
    vec4 AmbientEquator;
    vec4 AmbientGround;
    vec4 FogColor;
    vec4 Picture;
    vec4 Time; // game seconds, real seconds, number of point lights
    vec4 LightPlaces[MostPointLights];
    vec4 LightColors[MostPointLights];
    vec4 Globals[MostGlobals];
};

vec3 Linear(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }

#ifdef VERTEX

struct InstanceOf
{
    vec4 Rows[3]; // from the mesh to the world
    vec4 BaseColor;
    vec4 Emission; // w: 1 takes shadows
};
layout(std140) uniform InstanceBlock { InstanceOf Instances[InstancesInBlock]; };

layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec4 inColor;
layout(location = 3) in vec4 inUv;
layout(location = 4) in vec4 inUv1;
layout(location = 5) in vec4 inTangent;
layout(location = 8) in vec3 inInkNormal;

out vec3 WorldPosition;
out vec3 WorldNormal;
out vec4 VertexColor; // linear light
out vec4 Uv;
out vec4 Uv1;
out vec4 TangentData;
flat out vec4 BaseColor;
flat out vec4 Emission;

vec3 Place(vec3 position);

#ifdef SKINNED
layout(location = 6) in vec4 inBones;
layout(location = 7) in vec4 inWeights;
layout(std140) uniform BoneBlock { vec4 Bones[3 * MostBones]; };

void ReadRows(out vec4 rows[3])
{
    ivec4 first = ivec4(inBones) * 3;
    for (int i = 0; i < 3; ++i)
        rows[i] = Bones[first.x + i] * inWeights.x + Bones[first.y + i] * inWeights.y + Bones[first.z + i] * inWeights.z +
                  Bones[first.w + i] * inWeights.w;
}
#else
void ReadRows(out vec4 rows[3])
{
    rows[0] = Instances[gl_InstanceID].Rows[0];
    rows[1] = Instances[gl_InstanceID].Rows[1];
    rows[2] = Instances[gl_InstanceID].Rows[2];
}
#endif

// By the cofactors: right on stretched and mirrored things, and harmless on things of no size.
vec3 TurnNormal(vec4 rows[3], vec3 normal)
{
    vec3 x = cross(rows[1].xyz, rows[2].xyz);
    vec3 y = cross(rows[2].xyz, rows[0].xyz);
    vec3 z = cross(rows[0].xyz, rows[1].xyz);
    vec3 turned = vec3(dot(x, normal), dot(y, normal), dot(z, normal)) * sign(dot(rows[0].xyz, x));
    return turned * inversesqrt(max(dot(turned, turned), 1e-20));
}

#ifdef SCREEN
void main()
{
    WorldPosition = CameraForward.xyz + CameraRight.xyz * inPosition.x + CameraUp.xyz * inPosition.y; // where it looks
    Uv = vec4(inPosition.xy * 0.5 + 0.5, 0.0, 0.0);
    gl_Position = vec4(inPosition.xy, 1.0, 1.0);
}
#else
void main()
{
    vec4 rows[3];
    ReadRows(rows);
    vec4 position = vec4(inPosition, 1.0);
    WorldPosition = vec3(dot(rows[0], position), dot(rows[1], position), dot(rows[2], position));
    BaseColor = Instances[gl_InstanceID].BaseColor;
    Emission = Instances[gl_InstanceID].Emission;
#ifdef VERTEX_COLOR_LINEAR
    VertexColor = inColor;
#else
    VertexColor = vec4(Linear(inColor.rgb), inColor.a);
#endif
    Uv = inUv;
    Uv1 = inUv1;
    TangentData = inTangent;
    WorldNormal = TurnNormal(rows, inNormal);
    WorldPosition = Place(WorldPosition);
#ifdef PASS_OUTLINE
    WorldPosition += TurnNormal(rows, inInkNormal) * _OutlineWidth;
    // A little behind, or the ink of one part would show through the skin of the next.
    WorldPosition += normalize(WorldPosition - CameraPosition.xyz) * (2.5 * _OutlineWidth);
#endif
    gl_Position = ViewProjection * vec4(WorldPosition - CameraPosition.xyz, 1.0);
}
#endif

#else

in vec3 WorldPosition;
in vec3 WorldNormal;
in vec4 VertexColor;
in vec4 Uv;
in vec4 Uv1;
in vec4 TangentData;
flat in vec4 BaseColor;
flat in vec4 Emission;

out vec4 Result;

uniform highp sampler2DShadow ShadowMap;

float Brightness(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }

float FogAt(float depth) { return FogColor.w * clamp((depth - CameraPosition.w) * CameraForward.w, 0.0, 1.0); }
float DepthOf(vec3 position) { return dot(position - CameraPosition.xyz, CameraForward.xyz); }

// The normal of the side that is seen. Scenery has faces of both windings, with normals of its own or worked out from them;
// one that points clearly away from the viewer belongs to the other side.
vec3 SeenNormal()
{
    vec3 face = cross(dFdx(WorldPosition), dFdy(WorldPosition));
    face *= sign(dot(face, CameraPosition.xyz - WorldPosition));
    vec3 normal = normalize(WorldNormal);
    return dot(normal, face) < -0.3 * length(face) ? -normal : normal;
}

// 1 in the sun.
float SunAt(vec3 position, vec3 normal)
{
#ifdef _RECEIVE_SHADOWS_OFF
    return 1.0;
#else
    float facing = dot(normal, SunDirection.xyz);
    vec3 place = (SunProjection * vec4(position + normal * 0.06, 1.0)).xyz;
    place.z -= 0.0004 + 0.0008 * clamp(1.0 - facing, 0.0, 1.0);
    vec3 inside = abs(place - 0.5);
    if (max(inside.x, max(inside.y, inside.z)) > 0.5)
        return 1.0;
    float light = texture(ShadowMap, place);
    return mix(1.0, light, SunDirection.w * Emission.w);
#endif
}

vec3 Ambient(vec3 normal)
{
    return AmbientEquator.rgb + (AmbientSky.rgb - AmbientEquator.rgb) * max(normal.y, 0.0) +
           (AmbientGround.rgb - AmbientEquator.rgb) * max(-normal.y, 0.0);
}

#ifdef LAMPS
vec3 PointLights(vec3 position, vec3 normal)
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < int(Time.z); ++i)
    {
        vec3 way = LightPlaces[i].xyz - position;
        float near = clamp(1.0 - dot(way, way) / (LightPlaces[i].w * LightPlaces[i].w), 0.0, 1.0);
        sum += LightColors[i].rgb * near * near * clamp(dot(normal, normalize(way)) * 0.5 + 0.5, 0.0, 1.0);
    }
    return sum;
}
#endif

// How bright the world is at dusk and while an ability plays, when the sun goes down too: dark, but hazards can be told.
float WorldLight() { return (1.0 - 0.3 * _TornikDim) * (1.0 - 0.45 * _TornikDusk); }

// What lies between the surface and the eye.
vec3 ThroughAir(vec3 color, float amount)
{
    vec3 air = FogColor.rgb * (1.0 - 0.75 * _TornikDim); // as the sky
    color = mix(color, air, FogAt(DepthOf(WorldPosition)) * amount);
#ifdef WEATHER
    if (_TornikEdgeFade.y > 0.0)
        color = mix(color, air, smoothstep(_TornikEdgeFade.x, _TornikEdgeFade.y, abs(WorldPosition.x - CameraPosition.x)));
#endif
    return color;
}

#ifdef PASS_COLOR
vec4 Shade();
void main() { Result = Shade(); }
#elif defined(PASS_OUTLINE)
void main() { Result = vec4(ThroughAir(_OutlineColor.rgb, 1.0), 1.0); }
#else
void main() {}
#endif

#endif
