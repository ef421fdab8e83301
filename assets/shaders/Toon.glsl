// The comic: light and shade with a clear border, shade cooler and richer than the light. Everything solid wears it.
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ texture _BaseMap white
//@ feature MAP _BaseMap
//@ color _EmissionColor 000000 1
//@ float _VertexColorStrength 1      how much the vertex colours count
//@ keyword VERTEX_COLOR_LINEAR       they are linear light already
//@ float _ShadeBegins 0.56           of the light
//@ float _ShadeSoftness 0.04
//@ color _ShadeTint 7566BD 1
//@ float _ShadeSaturation 0.6
//@ float _FogAmount 1                far silhouettes take less, so that they stay visible
//@ float _WorldShare 1               how much of what dims and tints the world reaches it; runners 0
//@ float _OutlineWidth 0             metres
//@ color _OutlineColor 2B1E33 1
//@ keyword _RECEIVE_SHADOWS_OFF
//@ texture _DetailMap noise          grey in the middle, laid over the world
//@ float _DetailTiling 0.25
//@ float _DetailStrength 0
//@ feature DETAIL _DetailStrength
//@ texture _TriMap noise             the same from all three sides, for rock
//@ float _TriTiling 0.35
//@ float _TriStrength 0
//@ feature TRIPLANAR _TriStrength
//@ color _RimColor FFFFFF 0          light around the edges, alpha is its strength
//@ float _RimBegins 0.74
//@ float _Gloss 0
//@ float _GlossPower 32
//@ color _CosTint FFFFFF 0           paint on what a player wears, alpha is how much
//@ color _CosTintDark 000000 0       and on its darker parts
//@ color _CosOwn 000000 0            its main colour, which alone is painted; without alpha everything is
//@ float _Soot 0
//@ feature FIGURE _RimColor _Gloss _CosTint _Soot
//@ float _GroundShare 0              1: takes the tint of the course
//@ feature GROUND _GroundShare

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT

vec3 Surface(vec3 normal)
{
    vec3 color = BaseColor.rgb * mix(vec3(1.0), VertexColor.rgb, _VertexColorStrength);
#ifdef MAP
    color *= texture(_BaseMap, Uv.xy).rgb;
#endif
#if defined(DETAIL) && !defined(TORNIK_LITE)
    float detail = texture(_DetailMap, WorldPosition.xz * _DetailTiling).r;
    color *= 1.0 + (detail - 0.5) * 2.0 * _DetailStrength * clamp(normal.y, 0.0, 1.0);
#endif
#if defined(TRIPLANAR) && !defined(TORNIK_LITE)
    vec3 share = normal * normal;
    vec3 place = WorldPosition * _TriTiling;
    float grain = texture(_TriMap, place.zy).r * share.x + texture(_TriMap, place.xz).r * share.y +
                  texture(_TriMap, place.xy).r * share.z;
    color *= 1.0 + (floor(grain * 5.0 + 0.5) / 5.0 - 0.5) * _TriStrength;
#endif
#ifdef FIGURE
    float bright = Brightness(color);
    float unlike = distance(normalize(color + 0.02), normalize(_CosOwn.rgb + 0.02));
    float painted = mix(1.0, 1.0 - smoothstep(0.1, 0.2, unlike), _CosOwn.a);
    float tone = mix(smoothstep(0.02, 0.5, bright), min(bright / max(Brightness(_CosOwn.rgb), 0.01), 1.0), _CosOwn.a);
    color = mix(color, mix(_CosTintDark.rgb, _CosTint.rgb, tone), _CosTint.a * painted);
    color *= 1.0 - 0.88 * _Soot;
#endif
    return color;
}

#ifdef WEATHER
// On all but the runners.
vec3 InTheWorld(vec3 color, vec3 normal)
{
    color = mix(color, _TornikSnow.rgb, _TornikSnow.a * smoothstep(0.45, 0.75, normal.y) * _WorldShare);
    return color * mix(vec3(1.0), _TornikEnvTint.rgb, _TornikEnvTint.a * _WorldShare);
}
#endif

#ifdef GROUND
vec3 OnTheCourse(vec3 color, vec3 normal)
{
    float amount = _TornikGround.w * _GroundShare * clamp(normal.y, 0.0, 1.0);
    float wave = 0.5 + 0.5 * sin(WorldPosition.x * 1.7 + sin(WorldPosition.z * 2.3 + Time.x * 0.7) + Time.x);
    float strength = _TornikGroundMode < 1.5   ? 0.55 + 0.25 * smoothstep(0.75, 0.8, wave)  // puddles that catch the light
                     : _TornikGroundMode < 2.5 ? 0.35 + 0.65 * wave * wave                  // embers that breathe
                     : _TornikGroundMode < 3.5 ? 0.45 + 0.2 * wave                          // drifting mist
                                               : 0.4 + 0.6 * step(0.82, fract(Time.x * 3.1) * wave + 0.1); // flicker
    return mix(color, _TornikGround.rgb, amount * strength);
}
#endif

vec4 Shade()
{
    vec3 normal = SeenNormal();
    vec3 color = Surface(normal);
#ifdef WEATHER
    color = InTheWorld(color, normal);
#endif
#ifdef GROUND
    color = OnTheCourse(color, normal);
#endif

    // The sun goes down with _TornikDim, but not for runners, and they keep their colours at sunset.
    vec3 sun = SunColor.rgb / (1.0 - 0.895 * _TornikDim * (1.0 - _WorldShare));
    sun = mix(vec3(Brightness(sun)), sun, 0.3 + 0.7 * _WorldShare);
    float facing = dot(normal, SunDirection.xyz) * 0.5 + 0.5;
    float light = smoothstep(_ShadeBegins - _ShadeSoftness, _ShadeBegins + _ShadeSoftness, facing);
    light = min(light, SunAt(WorldPosition, normal));
    vec3 rich = max(mix(vec3(Brightness(color)), color, 1.0 + _ShadeSaturation), vec3(0.0));
    vec3 lit = color * sun;
    vec3 shade = rich * _ShadeTint.rgb * sun;
    vec3 around = Ambient(normal) * 0.18;
#ifdef LAMPS
    around += PointLights(WorldPosition, normal);
#endif
    vec3 result = mix(shade, lit, light) + color * around;

#ifdef FIGURE
    vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
    // At night it's their edges that tell figures from the ground.
    float night = 1.0 - smoothstep(0.5, 0.8, Brightness(SunColor.rgb));
    float begins = _RimBegins - 0.2 * night;
    float rim = smoothstep(begins, begins + 0.06, 1.0 - dot(normal, eye));
    float strength = mix(_RimColor.a, min(2.0 * _RimColor.a, 0.9), night);
    result = mix(result, _RimColor.rgb, rim * strength * (0.35 + 0.65 * max(light, night)));
    float shine = pow(max(dot(normal, normalize(eye + SunDirection.xyz)), 0.0), _GlossPower);
    result += _Gloss * light * smoothstep(0.45, 0.55, shine);
#endif
    result *= mix(1.0, WorldLight(), _WorldShare);
    result += Emission.rgb * (1.0 + _TornikDusk);
    return vec4(ThroughAir(result, _FogAmount), 1.0);
}

#endif
