// Steam, spray, dust: soft, and lit as a whole.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _EmissionColor 000000 1
//@ texture _BaseMap puffs

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec4 texel = texture(_BaseMap, Uv.xy);
    vec3 light = mix(vec3(0.75, 0.78, 0.92), vec3(1.0), texel.r);
    vec3 color = VertexColor.rgb * BaseColor.rgb * light * (1.0 - 0.6 * _TornikDim) * (1.0 - 0.4 * _TornikDusk);
    return vec4(ThroughAir(color + Emission.rgb, 1.0), texel.a * VertexColor.a * BaseColor.a);
}
#endif
